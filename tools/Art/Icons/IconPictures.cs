using Art.Atlas;
using Art.Look;
using Art.Toys;

namespace Art.Icons;

/// <summary>Which icons the game ships, atlas by atlas.</summary>
static class IconPictures
{
    /// <summary>Goods, events and signs of the interface.</summary>
    public static IEnumerable<Picture> Icons() =>
    [
        Icon.Make("coin", Coins.Coin),
        Icon.Make("coins-two", Coins.Pair),
        Icon.Make("coins", Coins.Pile),
        Icon.Make("heart", Hearts.Heart),
        Icon.Make("heart-empty", Hearts.Empty),
        Icon.Make("heart-broken", Hearts.Broken),
        Icon.Make("heart-endless", Hearts.Endless),
        Icon.Make("endless", Hearts.Infinity),
        Icon.Make("ball", Balls.Ball),
        Icon.Make("ball-big", Balls.Big),
        Icon.Make("ball-endless", Balls.Endless),
        Icon.Make("ball-more", Balls.More),
        Icon.Make("barrage", BoosterIcons.Barrage),
        Icon.Make("barrage-endless", BoosterIcons.EndlessBarrage),
        Icon.Make("magic-wand", BoosterIcons.Wand),
        Icon.Make("video", Signs.Video),
        Icon.Make("no-ads", Signs.NoAds),
        Icon.Make("no-ads-timed", Signs.NoAdsForAWhile),
        Icon.Make("shop", Signs.Stall),
        Icon.Make("players", Signs.Players),
        .. Emoji.All(1,
            "1st-place-medal", "2nd-place-medal", "3rd-place-medal", "alarm-clock", "bullseye", "castle", "chequered-flag",
            "clipboard", "crown", "desert-island", "ferris-wheel", "fire", "firecracker", "gear", "gem-stone", "glowing-star",
            "handshake", "high-voltage", "ladder", "locked", "love-letter", "money-bag", "rocket", "shopping-bags", "sparkles",
            "spiral-calendar", "star", "stopwatch", "television", "trophy", "waving-hand", "world-map", "wrapped-gift"),
    ];

    /// <summary>Faces for players and their rivals.</summary>
    public static IEnumerable<Picture> Avatars() => Emoji.All(1,
        "parrot", "turtle", "crab", "octopus", "dolphin", "fox", "panda", "penguin");

    /// <summary>What stands on the tables, for tasks, hints and rewards.</summary>
    public static IEnumerable<Picture> Toys() =>
    [
        Icon.Make("can", Rounds.Can),
        Icon.Make("jar", Rounds.Jar),
        Icon.Make("tnt", Rounds.Tnt),
        Icon.Make("bouncer", Rounds.Bouncer),
        Icon.Make("pumpkin", Rounds.Pumpkin),
        Icon.Make("wormhole", Rounds.Wormhole),
        Icon.Make("magnet-red", canvas => Rounds.Magnet(canvas, Palette.Coral)),
        Icon.Make("magnet-blue", canvas => Rounds.Magnet(canvas, Palette.Blue)),
        Icon.Make("pinata", Pinata.Draw),
        Icon.Make("wood", Blocks.Wood),
        Icon.Make("box", Blocks.Box),
        Icon.Make("ice", Blocks.Ice),
        Icon.Make("stone", Blocks.Stone),
        Icon.Make("column", Blocks.Column),
        .. Palette.Bright.Select(tone => Icon.Make($"box-{tone.Name}", canvas => Blocks.Colour(canvas, tone))),
    ];

    /// <summary>The few things shown large: prizes and the mascot.</summary>
    public static IEnumerable<Picture> Large() =>
    [
        Icon.Make("ball-face", Balls.Face, 2),
        Icon.Make("coins", Coins.Heap, 2),
        Icon.Make("heart", Hearts.Heart, 2),
        Icon.Make("heart-broken", Hearts.Broken, 2),
        .. Emoji.All(2, "crown", "party-popper", "rocket", "trophy", "world-map", "wrapped-gift"),
    ];
}
