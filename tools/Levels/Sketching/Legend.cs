using System.Numerics;

namespace Levels;

/// <summary>Which template a letter of a picture stands for; the README has the same as a table.</summary>
static class Legend
{
    static readonly Dictionary<char, string> s_colours = new()
    {
        ['r'] = "Coral",
        ['o'] = "Orange",
        ['y'] = "Sun",
        ['g'] = "Green",
        ['m'] = "Mint",
        ['b'] = "Blue",
        ['v'] = "Grape",
        ['p'] = "Pink",
        ['w'] = "White",
        ['k'] = "Ink",
    };

    static readonly Dictionary<char, Kind> s_kinds = ListKinds();

    /// <summary>The families of a letter's templates: for one cell, for a length, and for two cells each way.</summary>
    /// <param name="IsUpright">The long ones are modelled standing, not lying.</param>
    sealed record Kind(string? Single, string? Long = null, string? Large = null, bool IsUpright = false);

    /// <param name="shape">The character behind the letter.</param>
    public static Toy Find(char letter, char shape, int width, int height)
    {
        if (!s_kinds.TryGetValue(letter, out var kind)) throw new SketchException($"'{letter}' is no toy.");
        if (shape is not (' ' or '-')) return FindShape(letter, shape);

        int length = Math.Max(width, height);
        bool isLarge = width > 1 && width == height, isLong = length > 1 && Math.Min(width, height) == 1;
        string family = (length == 1 ? kind.Single : isLarge ? kind.Large : isLong ? kind.Long : null)
            ?? throw new SketchException($"there is no '{letter}' of {width} by {height}.");
        bool isTurned = isLong && kind.IsUpright != height > 1;
        return new Toy($"{family}_{length}", new Vector3(width, height, isLarge ? width : 1), new Vector3(0, 0, isTurned ? 90 : 0));
    }

    static Toy FindShape(char letter, char shape)
    {
        if (!s_colours.TryGetValue(letter, out string? colour))
            throw new SketchException($"only blocks have shapes, not '{letter}'.");
        return shape switch
        {
            '^' => new Toy($"Roof{colour}_1", Vector3.One),
            '*' => new Toy($"Disc{colour}_1", Vector3.One),
            '/' => new Toy($"Wedge{colour}_1", Vector3.One),
            '\\' => new Toy($"Wedge{colour}_1", Vector3.One, new Vector3(0, 180, 0)),
            _ => throw new SketchException($"'{shape}' behind '{letter}' is no shape."),
        };
    }

    static Dictionary<char, Kind> ListKinds()
    {
        var kinds = new Dictionary<char, Kind>
        {
            ['e'] = new("Eye"),
            ['x'] = new("Box", Large: "Box"),
            ['$'] = new("PiggyBox", Large: "PiggyBox"),
            ['c'] = new("Wood", "Beam", "Wood"),
            ['s'] = new("Stone", "Slab", "Stone"),
            ['i'] = new("Ice", "IceBar", "Ice"),
            ['L'] = new("Log", "Log", IsUpright: true),
            ['I'] = new(null, "Pillar", IsUpright: true),
            ['Z'] = new("Bouncer", "TallBouncer", "Bouncer", IsUpright: true),
            ['T'] = new("Tnt", Large: "Tnt"),
            ['Q'] = new("Pumpkin", Large: "Pumpkin"),
            ['N'] = new("MagnetRed", Large: "MagnetRed"),
            ['S'] = new("MagnetBlue", Large: "MagnetBlue"),
            ['@'] = new("Wormhole", Large: "Wormhole"),
        };
        foreach (var (letter, colour) in s_colours)
            kinds[letter] = new("Block" + colour, "Block" + colour, letter == 'b' ? "ColorBox" : "ColorBox" + colour);
        foreach (var (letter, colour) in "RYGBV".Zip(["", "Sun", "Green", "Blue", "Grape"]))
            kinds[letter] = new("Can" + colour, "TallCan" + colour, "Can" + colour, IsUpright: true);
        foreach (var (letter, colour) in "1234567".Zip(["Red", "Orange", "Yellow", "Green", "Blue", "Purple", "Pink"]))
            kinds[letter] = new("JamJar" + colour, Large: "JamJar" + colour);
        return kinds;
    }
}
