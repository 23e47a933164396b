/*
 * Checks the change of player names between UTF-8 for display and the wire form, which is TCVN3
 * with 0xD9 for a blank, and that AnyPlayerNameToWire accepts a name in either form.
 */
#include "base/text/CutUtf8.h"
#include "base/text/Literals.h"
#include "base/text/PlayerName.h"

#include <gtest/gtest.h>

TEST(PlayerName, ABlankTravelsAsAByteOfItsOwn) {
    const std::string wire = "Linh\xD9" + Tcvn3("Đan"), shown = "Linh Đan";  // by chance the wire form is valid UTF-8
    EXPECT_EQ(PlayerNameToUtf8(wire), shown);
    EXPECT_EQ(PlayerNameInText(wire), Tcvn3(shown));
    EXPECT_EQ(PlayerNameToWire(shown), wire);
    EXPECT_EQ(PlayerNameToWire("Ana木"), "Ana?");

    for (const std::string& either : {wire, shown, Tcvn3(shown)}) EXPECT_EQ(AnyPlayerNameToWire(either), wire);
    EXPECT_EQ(AnyPlayerNameToWire(Tcvn3("Út")), Tcvn3("Út")) << "its capital is a control byte";
    const std::string full = "Nguyễn Hoàng Thiên Ân";
    // "Nguy" takes 4 bytes and "ễ" 3, so from 7 on a cut keeps at least one accented letter whole;
    // a letter cut in half at the end must be dropped.
    for (size_t cut = 7; cut < full.size(); cut++)  // a field of a message ends anywhere
        EXPECT_EQ(AnyPlayerNameToWire(full.substr(0, cut)), PlayerNameToWire(CutUtf8(full, cut))) << cut;
    EXPECT_EQ(PlayerNameToUtf8(Tcvn3("Út")), "Út");
}
