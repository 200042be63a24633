using Art.Atlas;
using Art.Look;
using Art.Toys;

namespace Art.Icons;

/// <summary>Which icons the game ships, atlas by atlas.</summary>
static class IconPictures
{
    /// <summary>Goods, events and signs of the interface.</summary>
    public static IEnumerable<Picture> Icons()
    {
        Emoji.Load("stopwatch");
        return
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
                "1st-place-medal", "2nd-place-medal", "3rd-place-medal", "admission-tickets", "alarm-clock", "bell", "bomb",
                "bullseye", "castle", "chart-increasing", "chequered-flag", "clipboard", "crown", "crystal-ball", "desert-island",
                "envelope", "ferris-wheel", "fire", "firecracker", "gear", "gem-stone", "glowing-star", "hammer", "handshake",
                "high-voltage", "hourglass-not-done", "label", "ladder", "locked", "love-letter", "magnet",
                "memo", "mobile-phone", "money-bag", "mouse-trap", "musical-notes", "party-popper", "prohibited", "racing-car",
                "rocket", "shopping-bags", "shopping-cart", "slot-machine", "sparkles", "speaker-high-volume", "spiral-calendar",
                "sports-medal", "star", "stopwatch", "television", "triangular-flag", "trophy", "waving-hand", "world-map",
                "wrapped-gift"),
        ];
    }

    /// <summary>Faces for players and their rivals.</summary>
    public static IEnumerable<Picture> Avatars() => Emoji.All(1,
        "parrot", "flamingo", "turtle", "duck", "crab", "octopus", "dolphin", "fox", "panda", "koala", "lion", "tiger-face",
        "monkey-face", "penguin", "owl", "unicorn", "frog", "rabbit-face", "cat-face", "dog-face", "bear", "teddy-bear",
        "hedgehog", "tropical-fish");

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
        Icon.Make("balls", Balls.Pile),
        Icon.Make("cannon", Cannon.FromBehind),
    ];

    /// <summary>What lies around the tables, for maps and backgrounds.</summary>
    public static IEnumerable<Picture> Scenery() => Emoji.All(1,
        "balloon", "basketball", "bucket", "cactus", "circus-tent", "clapper-board", "coconut", "convenience-store", "cyclone",
        "deciduous-tree", "evergreen-tree", "hibiscus", "hole", "house", "jack-o-lantern", "lollipop", "mountain", "mushroom",
        "palm-tree", "pineapple", "ring-buoy", "rock", "sailboat", "spiral-shell", "sunflower", "tulip", "umbrella-on-ground",
        "volleyball");

    /// <summary>The few things shown large: prizes, the mascot, the title's cannon.</summary>
    public static IEnumerable<Picture> Large() =>
    [
        Icon.Make("ball-face", Balls.Face, 2),
        Icon.Make("cannon", Cannon.FromTheSide, 2),
        Icon.Make("coins", Coins.Heap, 2),
        Icon.Make("heart", Hearts.Heart, 2),
        Icon.Make("heart-broken", Hearts.Broken, 2),
        .. Emoji.All(
            2, "castle", "crown", "gem-stone", "money-bag", "party-popper", "rocket", "trophy", "world-map", "wrapped-gift"),
    ];
}
