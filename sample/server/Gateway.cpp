/*
 * Speaks the login protocol with one client per session: Welcome() makes a Player, and Receive()
 * sorts its requests by their first byte. A login sets m_account, and until then the other
 * requests are dropped without an answer. A good login is followed by the scrambled list of
 * characters; selecting or creating one leads to ShowTheWay(), which issues the pass for the game
 * server. Before each answer the conduct told for that step is looked up in the gateway, so a step
 * can turn into a refusal, silence, a delay or a hang-up.
 */
#include "sample/server/Gateway.h"

#include "base/ClientSettings.h"
#include "sample/server/GatewayMessages.h"

#include <algorithm>
#include <vector>

namespace practice {

// --- Scrambled fields -----------------------------------------------------------------------------------------------------

static void MixWord(uint8_t* at, uint16_t key) {
    at[0] ^= key & 0xFF;
    at[1] ^= key >> 8;
}

// Each word's key grows out of the one before, the number of words still to come and the shared
// setting, cut to 16 bits. One character makes 37 bytes: 18 words and an odd byte, so the first
// key is (37 + 17 + roleListKey) ^ (17 << 1). The bytes themselves never enter the key, so a
// second run would restore them.
static void ScrambleRoles(std::span<uint8_t> roles) {
    const size_t words = roles.size() / 2, isOdd = roles.size() % 2;
    auto key = static_cast<uint16_t>(roles.size());
    for (size_t i = 0; i < words; i++) {
        const size_t wordsAfter = words - 1 - i;
        key = (key + wordsAfter + g_ClientSettings.roleListKey) ^ (wordsAfter << isOdd);
        MixWord(&roles[2 * i], key);
    }
    // The mask spares bit 0 of the last byte, which goes out as it is.
    if (isOdd) roles.back() ^= key & 0xFE;
}

// Here the key is a plain running sum: for 5 bytes it is 6 + selectRoleKey at the first word and 6
// + 2 * selectRoleKey at the second, modulo 65536. An empty name passes untouched.
static void UnscrambleChoice(std::span<uint8_t> name) {
    const size_t words = name.size() / 2;
    auto key = static_cast<uint16_t>(name.size());
    for (size_t i = 0; i < words; i++) {
        key += words - 1 - i + g_ClientSettings.selectRoleKey;
        MixWord(&name[2 * i], key);
    }
    if (name.size() % 2) name.back() ^= (key ^ 1) & g_ClientSettings.selectRoleMask;
}

// --- One player -----------------------------------------------------------------------------------------------------------

class Gateway::Player : public Session {
public:
    Player(Gateway& gateway, Connection& client) : m_gateway(gateway), m_client(client) {}

    void Receive(std::span<const uint8_t> request) override {
        // A login is taken at any time, also from a player who is already in; CheckLogin() then
        // starts afresh. The first byte is read unasked, so a request must not be empty.
        if (request[0] == GatewayRequest::AccountLogin.id) return LogIn(request);
        if (!m_account) return;
        switch (request[0]) {
            case GatewayRequest::SelectRole.id: return SelectRole(request);
            case GatewayRequest::CreateRole.id: return CreateRole(request);
            case GatewayRequest::DeleteRole.id: return DeleteRole(request);
        }
    }

private:
    enum LoginResult : uint16_t {
        Success = 1,
        Refused = 2,
        WrongPassword = 3,
        InUse = 4,
        BadCredentials = 9,
        ProtocolMismatch = 10
    };

    bool IsRefused(Step step) const { return ConductAt(step) == Conduct::Refuse; }
    Conduct ConductAt(Step step) const {
        const auto told = m_gateway.m_conduct.find(step);
        return told == m_gateway.m_conduct.end() ? Conduct::Serve : told->second;
    }
    /// False: the player waits in vain.
    bool Answer(Step step, const Message& message) {
        const Conduct conduct = ConductAt(step);
        if (conduct == Conduct::HangUp) m_client.End();
        if (conduct == Conduct::HangUp || conduct == Conduct::StaySilent) return false;
        // Refuse still sends: the caller has already written the refusal into the message.
        m_client.Send(message, conduct == Conduct::Delay ? kDelay : std::chrono::milliseconds());
        return true;
    }

    void LogIn(std::span<const uint8_t> request) {
        const auto name = GetText(request, 7, 32), password = GetText(request, 39, 64);
        const LoginResult result = CheckLogin(request, name, password);
        Message answer(GatewayAnswer::AccountLoginResult);
        answer.Put<uint16_t>(1, kHeadSize).Put<uint16_t>(3, result).Put<uint8_t>(5, kAccountLogin);
        answer.Text(7, name).Text(39, password);
        if (Answer(Step::Login, answer) && result == Success) TellRoles();
    }
    LoginResult CheckLogin(std::span<const uint8_t> request, const std::string& name, const std::string& password) {
        // Cleared first, so that a failed second login leaves the player logged out.
        m_account = nullptr;
        if (IsRefused(Step::Login)) return Refused;
        const auto version = Get<uint32_t>(request, 107);
        // The expected request is built anew from the fields just read and compared whole. That
        // demands a length of 127 and zeros behind each text and in all gaps; the version is
        // copied over, as it has a result of its own.
        Message asItShouldBe(GatewayRequest::AccountLogin);
        asItShouldBe.Put<uint16_t>(1, kHeadSize).Put<uint8_t>(5, kAccountLogin).Text(7, name).Text(39, password);
        asItShouldBe.Put(107, version).Put<uint32_t>(111, 1);
        if (asItShouldBe != request || !Accounts::IsName(name)) return BadCredentials;
        if (version != kProtocolVersion) return ProtocolMismatch;
        m_name = name;
        Accounts::Account* const account = m_gateway.m_accounts.LogIn(name, password);
        if (!account) return WrongPassword;
        if (std::ranges::any_of(account->characters, &Character::HasClient)) return InUse;
        m_account = account;
        return Success;
    }

    /// Number of characters, number of older records of 36 bytes (there are none), then 35 bytes for each character.
    void TellRoles() {
        if (IsRefused(Step::RoleList)) return m_client.End();
        std::vector<uint8_t> roles{static_cast<uint8_t>(m_account->characters.size()), 0};
        for (const auto& character : m_account->characters) {
            roles.insert(roles.end(), character.name.begin(), character.name.end());
            // Fills the name up to 32 bytes: "Anna" gets 28 zeros.
            roles.resize(roles.size() + 32 - character.name.size());
            roles.insert(roles.end(), {character.sex, character.series, character.Level()});
        }
        ScrambleRoles(roles);
        Message list(GatewayAnswer::RoleList, 10 + roles.size());
        // Overwrites the 16-bit length that the constructor put at offset 1. Two characters make a
        // list of 2 + 2 * 35 = 72 bytes in a message of 82.
        list.Put<uint32_t>(1, roles.size()).Text(10, {reinterpret_cast<const char*>(roles.data()), roles.size()});
        Answer(Step::RoleList, list);
    }

    void SelectRole(std::span<const uint8_t> request) {
        const auto scrambled = Get<uint32_t>(request, 5);
        if (request.size() != GatewayRequest::SelectRole.size || scrambled >= 32) return;
        std::vector<uint8_t> name(request.begin() + 9, request.end());
        UnscrambleChoice(std::span(name).first(scrambled));
        ShowTheWay(GetText(name, 0, name.size()));
    }

    void CreateRole(std::span<const uint8_t> request) {
        constexpr size_t kHead = 10, kFields = 5;  // sex, series, native place and the zero behind the name
        const size_t size = Get<uint8_t>(request, 1);
        // A name of 4 letters gives size 9 and a request of 19 bytes. A size below 5 would make
        // the length of the name wrap around.
        if (size < kFields || request.size() != kHead + size) return;
        const Character character{.name = GetText(request, 14, size - kFields),
                                  .sex = request[10],
                                  .series = request[11],
                                  .nativePlace = Get<uint16_t>(request, 12)};
        const bool isCreated = !IsRefused(Step::CreateRole) && m_gateway.m_accounts.Create(*m_account, character);
        if (AnswerChange(Step::CreateRole, character.name, isCreated) && isCreated) ShowTheWay(character.name);
    }

    void DeleteRole(std::span<const uint8_t> request) {
        const auto name = GetText(request, 97, 32);
        const bool isAllowed = !IsRefused(Step::DeleteRole) && GetText(request, 1, 32) == m_name &&
                               GetText(request, 33, 64) == g_ClientSettings.deleteRolePassword;
        AnswerChange(Step::DeleteRole, name, isAllowed && Accounts::Delete(*m_account, name));
    }

    bool AnswerChange(Step step, std::string_view character, bool isDone) {
        Message answer(GatewayAnswer::NewDelRoleResult);
        // A name in a request to create can be up to 250 bytes long; beyond 32 it would run past
        // its field.
        return Answer(step, answer.Text(1, character.substr(0, 32)).Put<uint8_t>(33, isDone));
    }

    /// Names the game server, which stands on this machine, and a pass for it.
    void ShowTheWay(const std::string& character) {
        const auto& own = m_account->characters;
        // A name that is not among the account's own characters gets no pass: its 16 bytes stay 0,
        // and offset 53 says no.
        const bool isAccepted =
            !IsRefused(Step::EnterGame) && std::ranges::find(own, character, &Character::name) != own.end();
        Message notice(GatewayAnswer::NotifyPlayerLogin);
        if (isAccepted) notice.Put(5, m_gateway.m_passes.Issue(character));
        notice.Text(21, character).Put<uint8_t>(53, isAccepted);
        notice.Text(54, {"\x7F\0\0\1", 4}).Put(58, m_gateway.gamePort);
        Answer(Step::EnterGame, notice);
    }

    static constexpr uint16_t kHeadSize = 126;  ///< bytes behind the id, in the login and in its answer
    static constexpr uint8_t kAccountLogin = 5;
    static constexpr uint32_t kProtocolVersion = 1;

    Gateway& m_gateway;
    Connection& m_client;
    std::string m_name;                      ///< of the account
    Accounts::Account* m_account = nullptr;  ///< null until the player has logged in
};

// The session keeps references to the gateway and the client, so both must outlive it.
std::unique_ptr<Session> Gateway::Welcome(Connection& client) { return std::make_unique<Player>(*this, client); }

}  // namespace practice
