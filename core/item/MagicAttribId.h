/*
 * Keeps one list that pairs each effect's number with its name, as a macro that applies its
 * argument to each pair. The enum below is made from that list, and MagicAttribNames.cpp makes its
 * table of strings and its lookup by name from the same list, so a new entry reaches all three.
 * The entries have to run from 0 upwards without a gap or a swap, because the table of strings is
 * indexed by position while the enum takes the written number. The two functions at the end
 * convert between number and name, though not symmetrically: "item_nouser" gives 348, but 348
 * gives "normal_end".
 */
#pragma once

#include <cstdint>
#include <string_view>

// Every effect that items, skills, missiles and characters exchange. Messages and item tables hold the number, skill
// scripts and settings the name. A name ends in _v for an amount, _p for a percentage and _b for a switch.
// clang-format off
#define MAGIC_ATTRIB_IDS(ID)                                                                                           \
    /* skill parameters */                                                                                             \
    ID(0, skill_begin)                    ID(1, skill_cost_v)                   ID(2, skill_costtype_v)                \
    ID(3, skill_mintimepercast_v)         ID(4, skill_misslenum_v)              ID(5, skill_misslesform_v)             \
    ID(6, skill_param1_v)                 ID(7, skill_param2_v)                 ID(8, skill_attackradius)              \
    ID(9, skill_mintimepercastonhorse_v)  ID(10, skill_skillexp_v)              ID(11, skill_desc)                     \
    ID(12, skill_eventskilllevel)         ID(13, skill_end)                                                            \
    /* missile parameters */                                                                                           \
    ID(14, missle_begin)                  ID(15, missle_movekind_v)             ID(16, missle_speed_v)                 \
    ID(17, missle_lifetime_v)             ID(18, missle_height_v)               ID(19, missle_damagerange_v)           \
    ID(20, missle_radius_v)               ID(21, missle_missrate)               ID(22, missle_hitcount)                \
    ID(23, missle_reserve3)               ID(24, missle_reserve4)               ID(25, missle_reserve5)                \
    ID(26, missle_end)                                                                                                 \
    /* item base and requirement attributes */                                                                         \
    ID(27, item_begin)                    ID(28, weapondamagemin_v)             ID(29, weapondamagemax_v)              \
    ID(30, armordefense_v)                ID(31, durability_v)                  ID(32, requirestr)                     \
    ID(33, requiredex)                    ID(34, requirevit)                    ID(35, requireeng)                     \
    ID(36, requirelevel)                  ID(37, requireseries)                 ID(38, requiresex)                     \
    ID(39, requiremenpai)                 ID(40, weapondamageenhance_p)         ID(41, armordefenseenhance_p)          \
    ID(42, requirementreduce_p)           ID(43, indestructible_b)              ID(44, item_usagetime_v)               \
    ID(45, req_levelortranslife)          ID(46, require_translife)             ID(47, require_fortune_value)          \
    ID(48, item_reserve5)                 ID(49, item_reserve6)                 ID(50, item_reserve7)                  \
    ID(51, item_reserve8)                 ID(52, item_reserve9)                 ID(53, item_reserve10)                 \
    ID(54, item_end)                                                                                                   \
    /* damage attributes */                                                                                            \
    ID(55, damage_begin)                  ID(56, attackrating_v)                ID(57, attackrating_p)                 \
    ID(58, ignoredefense_p)               ID(59, physicsdamage_v)               ID(60, colddamage_v)                   \
    ID(61, firedamage_v)                  ID(62, lightingdamage_v)              ID(63, poisondamage_v)                 \
    ID(64, magicdamage_v)                 ID(65, physicsenhance_p)              ID(66, steallife_p)                    \
    ID(67, stealmana_p)                   ID(68, stealstamina_p)                ID(69, knockback_p)                    \
    ID(70, deadlystrike_p)                ID(71, fatallystrike_p)               ID(72, stun_p)                         \
    ID(73, damage_reserve1)               ID(74, damage_reserve2)               ID(75, damage_reserve3)                \
    ID(76, damage_reserve4)               ID(77, damage_reserve5)               ID(78, damage_reserve6)                \
    ID(79, damage_reserve7)               ID(80, addzhuabu_v)                   ID(81, autoattackskill)                \
    ID(82, seriesdamage_p)                ID(83, damage_end)                                                           \
    /* ordinary attributes */                                                                                          \
    ID(84, normal_begin)                  ID(85, lifemax_v)                     ID(86, lifemax_p)                      \
    ID(87, life_v)                        ID(88, lifereplenish_v)               ID(89, manamax_v)                      \
    ID(90, manamax_p)                     ID(91, mana_v)                        ID(92, manareplenish_v)                \
    ID(93, staminamax_v)                  ID(94, staminamax_p)                  ID(95, stamina_v)                      \
    ID(96, staminareplenish_v)            ID(97, strength_v)                    ID(98, dexterity_v)                    \
    ID(99, vitality_v)                    ID(100, energy_v)                     ID(101, poisonres_p)                   \
    ID(102, fireres_p)                    ID(103, lightingres_p)                ID(104, physicsres_p)                  \
    ID(105, coldres_p)                    ID(106, freezetimereduce_p)           ID(107, burntimereduce_p)              \
    ID(108, poisontimereduce_p)           ID(109, poisondamagereduce_v)         ID(110, stuntimereduce_p)              \
    ID(111, fastwalkrun_p)                ID(112, visionradius_p)               ID(113, fasthitrecover_v)              \
    ID(114, allres_p)                     ID(115, attackspeed_v)                ID(116, castspeed_v)                   \
    ID(117, meleedamagereturn_v)          ID(118, meleedamagereturn_p)          ID(119, rangedamagereturn_v)           \
    ID(120, rangedamagereturn_p)          ID(121, addphysicsdamage_v)           ID(122, addfiredamage_v)               \
    ID(123, addcolddamage_v)              ID(124, addlightingdamage_v)          ID(125, addpoisondamage_v)             \
    ID(126, addphysicsdamage_p)           ID(127, slowmissle_b)                 ID(128, changecamp_b)                  \
    ID(129, physicsarmor_v)               ID(130, coldarmor_v)                  ID(131, firearmor_v)                   \
    ID(132, poisonarmor_v)                ID(133, lightingarmor_v)              ID(134, damagetomana_p)                \
    ID(135, lucky_v)                      ID(136, steallifeenhance_p)           ID(137, stealmanaenhance_p)            \
    ID(138, stealstaminaenhance_p)        ID(139, allskill_v)                   ID(140, metalskill_v)                  \
    ID(141, woodskill_v)                  ID(142, waterskill_v)                 ID(143, fireskill_v)                   \
    ID(144, earthskill_v)                 ID(145, knockbackenhance_p)           ID(146, deadlystrikeenhance_p)         \
    ID(147, stunenhance_p)                ID(148, badstatustimereduce_v)        ID(149, manashield_p)                  \
    ID(150, adddefense_v)                 ID(151, adddefense_p)                 ID(152, fatallystrikeenhance_p)        \
    ID(153, lifepotion_v)                 ID(154, manapotion_v)                 ID(155, physicsresmax_p)               \
    ID(156, coldresmax_p)                 ID(157, fireresmax_p)                 ID(158, lightingresmax_p)              \
    ID(159, poisonresmax_p)               ID(160, allresmax_p)                  ID(161, coldenhance_p)                 \
    ID(162, fireenhance_p)                ID(163, lightingenhance_p)            ID(164, poisonenhance_p)               \
    ID(165, magicenhance_p)               ID(166, attackratingenhance_v)        ID(167, attackratingenhance_p)         \
    ID(168, addphysicsmagic_v)            ID(169, addcoldmagic_v)               ID(170, addfiremagic_v)                \
    ID(171, addlightingmagic_v)           ID(172, addpoisonmagic_v)             ID(173, fatallystrikeres_p)            \
    ID(174, addskilldamage1)              ID(175, addskilldamage2)              ID(176, expenhance_p)                  \
    ID(177, addskilldamage3)              ID(178, addskilldamage4)              ID(179, addskilldamage5)               \
    ID(180, addskilldamage6)              ID(181, dynamicmagicshield_v)         ID(182, addstealfeatureskill)          \
    ID(183, lifereplenish_p)              ID(184, ignoreskill_p)                ID(185, poisondamagereturn_v)          \
    ID(186, poisondamagereturn_p)         ID(187, returnskill_p)                ID(188, autoreplyskill)                \
    ID(189, mintimepercastonhorse_v)      ID(190, poison2decmana_p)             ID(191, skill_appendskill)             \
    ID(192, hide)                         ID(193, clearnegativestate)           ID(194, returnres_p)                   \
    ID(195, dec_percasttimehorse)         ID(196, dec_percasttime)              ID(197, enhance_autoskill)             \
    ID(198, enhance_life_p)               ID(199, enhance_life_v)               ID(200, enhance_711_auto)              \
    ID(201, enhance_714_auto)             ID(202, enhance_717_auto)             ID(203, enhance_723_miss_p)            \
    ID(204, nomagic)                      ID(205, skill_collideevent)           ID(206, skill_vanishedevent)           \
    ID(207, skill_startevent)             ID(208, skill_flyevent)               ID(209, block_rate)                    \
    ID(210, enhancehit_rate)              ID(211, anti_block_rate)              ID(212, anti_enhancehit_rate)          \
    ID(213, sorbdamage_p)                 ID(214, anti_poisonres_p)             ID(215, anti_fireres_p)                \
    ID(216, anti_lightingres_p)           ID(217, anti_physicsres_p)            ID(218, anti_coldres_p)                \
    ID(219, not_add_pkvalue_p)            ID(220, add_boss_damage)              ID(221, five_elements_enhance_v)       \
    ID(222, five_elements_resist_v)       ID(223, skill_enhance)                ID(224, anti_allres_p)                 \
    ID(225, add_alldamage_p)              ID(226, auto_Revive_rate)             ID(227, addphysicsmagic_p)             \
    ID(228, addcreatnpc_v)                ID(229, reduceskillcd1)               ID(230, reduceskillcd2)                \
    ID(231, reduceskillcd3)               ID(232, clearallcd)                   ID(233, addblockrate)                  \
    ID(234, walkrunshadow)                ID(235, returnskill2enemy)            ID(236, manatoskill_enhance)           \
    ID(237, add_alldamage_v)              ID(238, addskilldamage7)              ID(239, ignoreattacrating_v)           \
    ID(240, alljihuo_v)                   ID(241, addexp_v)                     ID(242, doscript_v)                    \
    ID(243, me2metaldamage_p)             ID(244, metal2medamage_p)             ID(245, me2wooddamage_p)               \
    ID(246, wood2medamage_p)              ID(247, me2waterdamage_p)             ID(248, water2medamage_p)              \
    ID(249, me2firedamage_p)              ID(250, fire2medamage_p)              ID(251, me2earthdamage_p)              \
    ID(252, earth2medamage_p)             ID(253, manareplenish_p)              ID(254, fasthitrecover_p)              \
    ID(255, stuntrank_p)                  ID(256, sorbdamage_v)                 ID(257, creatstatus_v)                 \
    ID(258, randmove)                     ID(259, addbaopoisondmax_p)           ID(260, dupotion_v)                    \
    ID(261, npcallattackSpeed_v)          ID(262, eqaddskill_v)                 ID(263, autodeathskill)                \
    ID(264, autorescueskill)              ID(265, staticmagicshield_p)          ID(266, ignorenegativestate_p)         \
    ID(267, poisonres_yan_p)              ID(268, fireres_yan_p)                ID(269, lightingres_yan_p)             \
    ID(270, physicsres_yan_p)             ID(271, coldres_yan_p)                ID(272, lifemax_yan_v)                 \
    ID(273, lifemax_yan_p)                ID(274, manamax_yan_v)                ID(275, manamax_yan_p)                 \
    ID(276, sorbdamage_yan_p)             ID(277, fastwalkrun_yan_p)            ID(278, attackspeed_yan_v)             \
    ID(279, castspeed_yan_v)              ID(280, allres_yan_p)                 ID(281, fasthitrecover_yan_v)          \
    ID(282, anti_physicsres_yan_p)        ID(283, anti_poisonres_yan_p)         ID(284, anti_coldres_yan_p)            \
    ID(285, anti_fireres_yan_p)           ID(286, anti_lightingres_yan_p)       ID(287, anti_allres_yan_p)             \
    ID(288, anti_sorbdamage_yan_p)        ID(289, anti_hitrecover)              ID(290, do_hurt_p)                     \
    ID(291, skill_showevent)              ID(292, addskillexp1)                 ID(293, anti_poisontimereduce_p)       \
    ID(294, anti_stuntimereduce_p)        ID(295, addskilldamage8)              ID(296, addskilldamage9)               \
    ID(297, addskilldamage10)             ID(298, anti_do_hurt_p)               ID(299, do_stun_p)                     \
    ID(300, anti_do_stun_p)               ID(301, meleedamagereturnmana_p)      ID(302, rangedamagereturnmana_p)       \
    ID(303, lock_life)                    ID(304, special_point)                ID(305, resume_life_p)                 \
    ID(306, reset_bufftime)               ID(307, reset_bufftime_recv)          ID(308, cost_sp)                       \
    ID(309, cast_when_buff_removed)       ID(310, autocastskill)                ID(311, add_damage_p)                  \
    ID(312, add120skillexpenhance_p)      ID(313, addskillexp2)                 ID(314, addskillexp3)                  \
    ID(315, anti_)                        ID(316, attackspeed_p)                ID(317, autoattacknpc)                 \
    ID(318, candetonate1)                 ID(319, candetonate2)                 ID(320, candetonate3)                  \
    ID(321, castspeed_p)                  ID(322, damage2addmana_p)             ID(323, damagerate_p)                  \
    ID(324, enhance_708_life_p)           ID(325, enhance_709_auto)             ID(326, enhance_93_life_v)             \
    ID(327, enhancehiteffect_rate)        ID(328, execscript)                   ID(329, exp_enhance1_p)                \
    ID(330, forbit_attack)                ID(331, forbit_takemedicine)          ID(332, frozen_action)                 \
    ID(333, ignoredamage)                 ID(334, invincibility)                ID(335, listen_msg)                    \
    ID(336, lucky_v_partner)              ID(337, nomovespeed)                  ID(338, poisondamagereduce)            \
    ID(339, skill_attackradiu)            ID(340, skill_dohurt)                 ID(341, skillful_p)                    \
    ID(342, statusimmunity_b)             ID(343, stealfeature)                 ID(344, summonnpctime_v)               \
    ID(345, transfigure)                  ID(346, xingkong_po)                  ID(347, normal_end)                    \
    /* further requirements, which have no description */                                                              \
    ID(348, item_nouser)                  ID(349, item_needskill)               ID(350, item_needreborn)               \
    ID(351, item_needtongban)             ID(352, item_needbangzhu)             ID(353, item_needcity)                 \
    ID(354, item_noseries)
// clang-format on

/// Tables and messages may hold any number, also one without a name.
enum class MagicAttribId : int32_t {
    // Lies outside the list, so it has no text of its own. g_String2MagicID returns it for a name
    // that it can't find, while g_MagicID2String turns it into "normal_end". Going from None to
    // text and back therefore ends at 347, not at -1. Test for None before the id is written out
    // as a name or used as an index, since a negative index would reach in front of an array.
    None = -1,  ///< no attribute: never applied
    // Has the same value as skill_begin, the first entry of the list. The two compare equal, and
    // one switch can't have a case for both. A zero-initialised id is therefore Empty and not
    // None, and its text is "skill_begin". The other markers take up numbers as well: missle_begin
    // is 14 and missle_end is 26, so the missile parameters are 15 to 25, and a test for that
    // group has to leave out both ends.
    Empty = 0,  ///< a slot that holds nothing
#define ID(number, name) name = number,
    // Similar names don't always have neighbouring numbers. addskilldamage1 and addskilldamage2
    // are 174 and 175, but addskilldamage3 is 177, because 176 is expenhance_p; name each one
    // instead of adding to the first. A prefix doesn't prove a group either: skill_collideevent is
    // 205, far behind skill_end at 13, and skill_attackradius (8) and skill_attackradiu (339) are
    // two entries. Notes inside the list have to be block comments, because the backslashes join
    // its lines before comments are removed, and a line comment would swallow all entries after
    // it.
    MAGIC_ATTRIB_IDS(ID)
#undef ID
};

// The view points to a string literal, so it stays valid for the whole run and nothing has to be
// freed. Both ends of the range have a name of their own: 0 gives "skill_begin" and 346 gives
// "xingkong_po". Since -1, 347, 348 and 5000 all give "normal_end", that text doesn't tell which
// number was passed, and a caller that has to report an unknown id should print the number too. An
// entry added behind item_noseries would also read as "normal_end", as the limit is normal_end and
// not the length of the list.
std::string_view g_MagicID2String(MagicAttribId);       ///< "normal_end" for every id outside 0..346
// The whole name has to match, so "Lifemax_v", or "lifemax_v" with a space behind it, gives None,
// and so does an empty name. The search covers the complete list, including the requirements from
// 348 on and the markers: "skill_begin" gives 0, which equals Empty, and "normal_end" gives 347. A
// result other than None is thus not yet proof of a real effect. Renaming an entry changes what is
// accepted here, and a script or setting that still holds the old name would get None.
MagicAttribId g_String2MagicID(std::string_view name);  ///< None for an unknown name; letter case counts
