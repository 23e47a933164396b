#pragma once

#include "net/PacketReader.h"

// Kinds of the guild message that list members, guilds or rights. The caller has checked the length of their fixed fields.
namespace TongMessages {

// The lists by figure, seven rows each.
void OtherGuildAndDirectors(PacketReader in);
void Managers(PacketReader in);
void Members(PacketReader in);

void GuildNames(PacketReader in);

// A page of all members comes in two steps: first their states, upon which the client asks for their names.
void MemberStatusPage(PacketReader in);
void MemberNamesPage(PacketReader in);

void RightsOfMember(PacketReader in);  ///< the answer to a question
void RightsChanged(PacketReader in);

}  // namespace TongMessages
