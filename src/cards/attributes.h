#pragma once

#include <cstdint>

// The ids of all attributes (see cards/attribute_lists.h), and what some of their values mean. The
// servers and the card files use the same numbers.
//
// An id says in its top bits which kinds of value the attribute carries. "+ i" marks a family: its
// members count up from this id, and the first one that a list lacks ends it.

constexpr uint32_t ATTR_IS_STRING = 0x80000000;
constexpr uint32_t ATTR_IS_INT = 0x40000000;
constexpr uint32_t ATTR_IS_LIST = 0x10000000;

// What is printed on a card

constexpr uint32_t ATTR_CARD_ID = 0x400F550C;
constexpr uint32_t ATTR_CARD_NAME = 0x800F5509;
constexpr uint32_t ATTR_NAME_TOKEN = 0x400F7B02;    // the same for every printing of a card
constexpr uint32_t ATTR_NO_NAME_TOKEN = 0x400F581D; // a deck may hold any number of it
constexpr uint32_t ATTR_SET_CODE = 0x800F550B;
constexpr uint32_t ATTR_RARITY = 0x400F5840;    // RARITY_*
constexpr uint32_t ATTR_AVAILABLE = 0x400F5843; // can be had at present
constexpr uint32_t ATTR_ARTIST = 0x800F5108;

constexpr uint32_t ATTR_MANA_COST = 0x800F582A;  // of the letters 0 to 9, a to g, X, B, G, R, U, W
constexpr uint32_t ATTR_COLOR = 0x400F550F;      // COLOR_*
constexpr uint32_t ATTR_SPELL_TYPE = 0x400F5818; // 67 to 99
constexpr uint32_t ATTR_LAND = 0x400F5822;
constexpr uint32_t ATTR_ARTIFACT = 0x400F581C;
constexpr uint32_t ATTR_HAS_CREATURE_TYPES = 0x400F581E; // is a creature
constexpr uint32_t ATTR_CREATURE_TYPE = 0x400F5600;      // + i
constexpr uint32_t ATTR_POWER = 0x400F583B;
constexpr uint32_t ATTR_TOUGHNESS = 0x400F5E02;
constexpr uint32_t ATTR_PT_TEXT = 0x800FF91A; // power and toughness, where they are no numbers
constexpr uint32_t ATTR_TOKEN = 0x400F5828;   // no card, but a creature that one made

constexpr uint32_t ATTR_RULES_TEXT = 0x800F5836;
constexpr uint32_t ATTR_ORACLE_TEXT = 0x801013AC; // the rules text in today's wording
constexpr uint32_t ATTR_SHORT_TEXT = 0x800FFC00;  // + i, shorter and shorter
constexpr uint32_t ATTR_TEXT_OVERRIDE = 0x800FB7AB;
constexpr uint32_t ATTR_EFFECT_TEXT = 0x800F580B;
constexpr uint32_t ATTR_FLAVOR_TEXT = 0x800F5812;

constexpr uint32_t ATTR_SPLIT_CARD = 0x400F7B00;  // marks the record of a half
constexpr uint32_t ATTR_SPLIT_LEFT = 0x400FF800;  // card id of the first half
constexpr uint32_t ATTR_SPLIT_RIGHT = 0x400FF801; // and of the second

constexpr uint32_t ATTR_DIGITAL_OBJECT = 0x400FA506; // no card, but something to own, as a pack
constexpr uint32_t ATTR_BOOSTER_PACK = 0x400FF070;
constexpr uint32_t ATTR_TOURNAMENT_PACK = 0x400FF072;

constexpr int RARITY_COMMON = 0x400F583E;
constexpr int RARITY_UNCOMMON = 0x400F5841;
constexpr int RARITY_RARE = 0x400F583F;

constexpr int COLOR_BLACK = 1;
constexpr int COLOR_BLUE = 2;
constexpr int COLOR_GREEN = 4;
constexpr int COLOR_RED = 8;
constexpr int COLOR_WHITE = 16;

// The name tokens of the basic lands
constexpr int TOKEN_SWAMP = 0x400F827B;
constexpr int TOKEN_ISLAND = 0x400F7E99;
constexpr int TOKEN_FOREST = 0x400F7DB0;
constexpr int TOKEN_MOUNTAIN = 0x400F7F98;
constexpr int TOKEN_PLAINS = 0x400F8040;

// Abilities

constexpr uint32_t ATTR_FLYING = 0x400F5813;
constexpr uint32_t ATTR_FIRST_STRIKE = 0x400F5811;
constexpr uint32_t ATTR_TRAMPLE = 0x400F5E03;
constexpr uint32_t ATTR_HASTE = 0x400F5817;
constexpr uint32_t ATTR_FEAR = 0x400F5501;
constexpr uint32_t ATTR_UNBLOCKABLE = 0x400F6002;
constexpr uint32_t ATTR_MUST_BE_BLOCKED = 0x400FF085;
constexpr uint32_t ATTR_CANT_ATTACK = 0x400F5500;
constexpr uint32_t ATTR_CANT_BLOCK = 0x400F5504;
constexpr uint32_t ATTR_CANT_BE_COUNTERED = 0x400FDA06;
constexpr uint32_t ATTR_CANT_BE_TARGETED = 0x400F5503;
constexpr uint32_t ATTR_ATTACKS_WITHOUT_TAPPING = 0x400F510A;
constexpr uint32_t ATTR_ASSIGN_AS_UNBLOCKED = 0x400FA401;
constexpr uint32_t ATTR_DOESNT_UNTAP = 0x400F5809;
constexpr uint32_t ATTR_DOESNT_UNTAP_NEXT = 0x400FF05C;
constexpr uint32_t ATTR_SWAMPWALK = 0x400F5C05;
constexpr uint32_t ATTR_ISLANDWALK = 0x400FF06F;
constexpr uint32_t ATTR_FORESTWALK = 0x400F5814;
constexpr uint32_t ATTR_MOUNTAINWALK = 0x400F5831;
constexpr uint32_t ATTR_PLAINSWALK = 0x400F5838;
constexpr uint32_t ATTR_LANDWALK = 0x400F8500;        // the name token of any other land
constexpr uint32_t ATTR_PROTECTION = 0x400F583C;      // from colours, COLOR_*
constexpr uint32_t ATTR_MORE_PROTECTION = 0x400FF100; // + i, the same
constexpr uint32_t ATTR_PROTECTION_FROM_SPELLS = 0x40100901;
constexpr uint32_t ATTR_PROTECTION_FROM_ENCHANTMENTS = 0x40100400;
constexpr uint32_t ATTR_FLASHBACK = 0x40100401;
constexpr uint32_t ATTR_FLASHBACK_ICON = 0x40103824; // two more that show the icon of flashback
constexpr uint32_t ATTR_FLASHBACK_ICON2 = 0x400FF924;

// Objects of a duel. A "thing" is an object by its id; ids 0 to 7 are the players by their seats.

constexpr uint32_t ATTR_THING_ID = 0x400F5E01;
constexpr uint32_t ATTR_ZONE = 0x400F6004; // ZONE_*
constexpr uint32_t ATTR_CONTROLLER = 0x400F5511;
constexpr uint32_t ATTR_OWNER = 0x400F5837;
constexpr uint32_t ATTR_TAPPED = 0x400FF903; // lies sideways, as a half of a split card does
constexpr uint32_t ATTR_ATTACKING = 0x400F5109;
constexpr uint32_t ATTR_IS_BLOCKING = 0x400F5300;
constexpr uint32_t ATTR_BLOCKS = 0x400F5400;      // + i, things
constexpr uint32_t ATTR_ATTACHED_TO = 0x400F83DC; // the thing, as in the next three
constexpr uint32_t ATTR_LINKED_TO = 0x400FA604;
constexpr uint32_t ATTR_SHOWN_UNDER = 0x400F7B01;
constexpr uint32_t ATTR_EFFECT_CARD = 0x400F580C; // card id of what made an effect
constexpr uint32_t ATTR_FORMER_CARD = 0x403FFFFF; // card id of what it was at first
constexpr uint32_t ATTR_SELECT_ZONE = 0x400F8833; // 1 or 2: also shown in that pile
constexpr uint32_t ATTR_MADNESS = 0x40100A9F;
constexpr uint32_t ATTR_SUMMONING_SICK = 0x400F5C04;
constexpr uint32_t ATTR_DAMAGE = 0x400F5800;
constexpr uint32_t ATTR_DAMAGE_ASSIGNED = 0x400FA402;
constexpr uint32_t ATTR_DAMAGE_MULTIPLIER = 0x40100A02;
constexpr uint32_t ATTR_PREVENT_DAMAGE = 0x400FA801;
constexpr uint32_t ATTR_REGENERATION_SHIELDS = 0x400F5834;
constexpr uint32_t ATTR_EXTRA_HIGHLIGHT = 0x400FA409; // the source whose damage is being assigned
constexpr uint32_t ATTR_X_VALUE = 0x400F5103;
constexpr uint32_t ATTR_CHOSEN_COLOR = 0x400F7104;
constexpr uint32_t ATTR_CHOSEN_CARD = 0x400F8F07;      // name token
constexpr uint32_t ATTR_CHOSEN_LAND_TYPE = 0x400FA603; // name token
constexpr uint32_t ATTR_CHOSEN_CREATURE_TYPE = 0x400F8F08;
constexpr uint32_t ATTR_COLOR_CHANGE = 0x40101C00;     // + i, from bits 0-7 to bits 8-15
constexpr uint32_t ATTR_LAND_TYPE_CHANGE = 0x40101600; // + i, the same

// Its attributes are the kinds of counters, each with their number. Two have a look of their own.
constexpr uint32_t ATTR_COUNTERS = 0x100F5513;
constexpr uint32_t ATTR_BLUE_COUNTERS = 0x400F5810;
constexpr uint32_t ATTR_PLUS_ONE_COUNTERS = 0x400F5839;

// Where an object comes from and points to
constexpr uint32_t ATTR_ANIM_SOURCE = 0x400F5C01;
constexpr uint32_t ATTR_ANIM_SOURCE2 = 0x400F8869;
constexpr uint32_t ATTR_ARROW_FROM = 0x400FA601;
constexpr uint32_t ATTR_ARROW_TO = 0x400FB710;
constexpr uint32_t ATTR_ARROW_TO2 = 0x400F7602;
constexpr uint32_t ATTR_TARGET = 0x400F5000;        // + i, things
constexpr uint32_t ATTR_TARGET_AMOUNT = 0x400FC400; // + i, what target i gets

// Zones. Each player has one of those marked "+ seat".
constexpr int ZONE_GRAVEYARD = 0xF4300; // + seat
constexpr int ZONE_HAND = 0xF4400;      // + seat
constexpr int ZONE_LIBRARY = 0xF4500;   // + seat
constexpr int ZONE_IN_PLAY = 0xF4601;
constexpr int ZONE_TRIGGERS = 0xF4700;  // + seat
constexpr int ZONE_SIDEBOARD = 0xF4800; // + seat
constexpr int ZONE_STACK = 0xF4900;
constexpr int ZONE_REMOVED = 0xF6F11;
constexpr int ZONE_SHIELDS = 0xF7800;

// What a player can do with an object: a family of lists, each of which holds the attributes below.
constexpr uint32_t ATTR_ACTION = 0x100F4E00; // + i
constexpr uint32_t ATTR_ACTION_TEXT = 0x800F4F01;
constexpr uint32_t ATTR_ACTION_HIDDEN = 0x400FCF01;
constexpr uint32_t ATTR_ACTION_CAST = 0x400F4F06;
constexpr uint32_t ATTR_ACTION_TAPS = 0x40101C96;
constexpr uint32_t ATTR_DRAG_TO_PLAY = 0x400F5107;
constexpr uint32_t ATTR_DRAG_TO_GRAVEYARD = 0x400FD816;
constexpr uint32_t ATTR_EXTRA_MANA = 0x40100350;
constexpr uint32_t ATTR_EXTRA_MANA_COLOURS = 0x4010034F;
constexpr uint32_t ATTR_DIVIDED = 0x400FB715;           // an amount is divided among the targets
constexpr uint32_t ATTR_TARGET_CANDIDATES = 0x100F8700; // + group, with ATTR_TARGET + i and
constexpr uint32_t ATTR_MUST_TARGET = 0x400FD200;       // + i, where target i must be chosen
constexpr uint32_t ATTR_TARGET_GROUP = 0x100F8600;      // + group, with:
constexpr uint32_t ATTR_GROUP_MIN = 0x400F5830;
constexpr uint32_t ATTR_GROUP_MAX = 0x400F582C;
constexpr uint32_t ATTR_GROUP_PROMPT = 0x800FFF00;
constexpr uint32_t ATTR_TARGET_HINT = 0x800FFE00; // + i
constexpr uint32_t ATTR_GROUP_KIND = 0x100F5D00;  // a pattern
constexpr uint32_t ATTR_SAME_CONTROLLER = 0x400FF904;
