using Art.Atlas;

namespace Art.Icons;

/// <summary>Which icons the game ships, atlas by atlas.</summary>
static class IconPictures
{
    /// <summary>Goods, events and signs of the interface.</summary>
    public static IEnumerable<Picture> Icons()
    {
        Emoji.Load("bomb", "stopwatch");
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
            Icon.Make("barrage", Balls.Barrage),
            Icon.Make("barrage-endless", Balls.EndlessBarrage),
            Icon.Make("video", Signs.Video),
            Icon.Make("no-ads", Signs.NoAds),
            Icon.Make("no-ads-timed", Signs.NoAdsForAWhile),
            Icon.Make("shop", Signs.Stall),
            .. Emoji.All(1,
                "1st-place-medal", "2nd-place-medal", "3rd-place-medal", "admission-tickets", "alarm-clock", "bell", "bomb",
                "bullseye", "castle", "chart-increasing", "chequered-flag", "clipboard", "crown", "crystal-ball", "desert-island",
                "envelope", "ferris-wheel", "fire", "firecracker", "gear", "gem-stone", "glowing-star", "hammer", "handshake",
                "high-voltage", "hourglass-not-done", "label", "ladder", "locked", "love-letter", "magic-wand", "magnet",
                "memo", "mobile-phone", "money-bag", "mouse-trap", "musical-notes", "party-popper", "prohibited", "racing-car", "rocket",
                "shopping-bags", "shopping-cart", "slot-machine", "sparkles", "speaker-high-volume", "spiral-calendar",
                "sports-medal", "star", "stopwatch", "television", "triangular-flag", "trophy", "waving-hand", "world-map",
                "wrapped-gift"),
        ];
    }

    /// <summary>Faces for players and their rivals.</summary>
    public static IEnumerable<Picture> Avatars() => Emoji.All(1,
        "parrot", "flamingo", "turtle", "duck", "crab", "octopus", "dolphin", "fox", "panda", "koala", "lion", "tiger-face",
        "monkey-face", "penguin", "owl", "unicorn", "frog", "rabbit-face", "cat-face", "dog-face", "bear", "teddy-bear",
        "hedgehog", "tropical-fish");
}
