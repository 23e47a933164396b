// Talks with people, by "talk.txt". A page is a run of rows with its name: perhaps a greeting, a question, and answers
// with what each does. The first page of a person has the name of its figure.

#include "sample/server/game/Dialogs.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Fighting.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Table.h"

#include <sstream>
#include <stdexcept>

namespace practice {

struct TalkPage {
    struct Answer {
        std::string text;
        std::string act, value;  ///< no act: the talk ends
    };
    std::string greeting, question;
    std::vector<Answer> answers;
};

namespace {
struct Pages {
    std::map<std::string, TalkPage> byName;
};
}  // namespace

static void ReadPages(Realm& realm) {
    auto& pages = realm.State<Pages>().byName;
    for (const Table::Row row : Table(realm.world, "server/talk.txt")) {
        TalkPage& page = pages[row.Text("Page")];
        const std::string line = row.Text("Line"), text = row.Text("Text");
        if (line == "greeting") page.greeting = text;
        if (line == "question") page.question = text;
        if (line == "answer") page.answers.push_back({text, row.Text("Act"), row.Text("Value")});
    }
    for (const auto& [name, page] : pages)
        for (const auto& [text, act, value] : page.answers)
            if ((!act.empty() && !realm.rules.acts.contains(act)) || (act == "say" && !pages.contains(value)))
                throw std::runtime_error("an answer of the page " + name + " leads nowhere");
}

static void Ask(Player& player, const TalkPage& page) {
    std::string text = page.question;
    for (const TalkPage::Answer& answer : page.answers) text += "|" + answer.text;
    player.Send(ScriptAction({.count = uint8_t(page.answers.size()), .answerGoesToServer = true}, text));
    player.page = &page;
}

// --- What answers do ------------------------------------------------------------------------------------------------

static void Say(Realm& realm, Player& player, const std::string& page) {
    Ask(player, realm.State<Pages>().byName.at(page));
}

static void Heal(Realm&, Player& player, const std::string&) {
    player.poisonedUntil = 0;
    Restore(player, player.mostLife, player.mostMana);
}

/// The value is a map, and perhaps after a blank the neighbour at whose arrival the journey ends.
static void Ferry(Realm& realm, Player& player, const std::string& value) {
    int to = 0, from = 0;
    std::istringstream(value) >> to >> from;
    Travel(realm, player, realm.MapOf(to), realm.MapOf(to).Arrival(from));
}

static void RunScript(Realm&, Player& player, const std::string& path) {
    player.Send(ScriptAction({.kind = ScriptHead::ClientScript}, path));
}

// --- Requests -------------------------------------------------------------------------------------------------------

static bool Address(Realm& realm, Player& player, Request request) {
    const auto id = Get<uint32_t>(request, 1);
    const Being* const person = realm.Find(id);
    if (person && person->kind == BeingKind::ShowCreature) return true;  // the client offers to talk to it
    if (!person || person->kind != BeingKind::Person) return false;
    const auto& pages = realm.State<Pages>().byName;
    const auto first = pages.find(person->figure->key);
    if (first == pages.end() || !player.IsAlive() || !Sees(player, *person)) return true;

    if (!first->second.greeting.empty()) player.Send(Report::Speech(*person, first->second.greeting));
    Ask(player, first->second);
    return true;
}

/// Below 0 the player has closed the window. So may entering have, on the server.
static bool Answer(Realm& realm, Player& player, Request request) {
    const TalkPage* const page = std::exchange(player.page, nullptr);
    const int index = Get<int32_t>(request, 1);
    if (!page || index < 0) return true;
    if (index >= std::ssize(page->answers)) return false;
    const auto& [text, act, value] = page->answers[index];
    if (!act.empty() && player.IsAlive()) realm.rules.acts.at(act)(realm, player, value);
    return true;
}

void AddTalk(Rules& rules) {
    rules.requests.push_back({GameRequest::DialogNpc, Address, {5, &ClientSettings::CheckConstants::dialogNpc}});
    rules.requests.push_back({GameRequest::SelectAnswer, Answer});
    rules.acts.insert({{"say", Say}, {"heal", Heal}, {"travel", Ferry}, {"script", RunScript}});
    rules.atStart.push_back(ReadPages);
}

}  // namespace practice
