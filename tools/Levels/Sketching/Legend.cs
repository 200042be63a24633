using System.Numerics;
using Core.Gameplay;

namespace Levels;

/// <summary>Which template a letter of a picture stands for, as the files of content/toy-kinds say.</summary>
static class Legend
{
    /// <summary>The family of the blocks; a colour follows, in which there are other shapes, too.</summary>
    const string Block = "Block";

    static readonly ILookup<string, (ToyLetter Toy, string Kind)> s_letters = ToyKind.All
        .SelectMany(static kind => kind.Letters.Select(letter => (letter.Key, Toy: letter.Value, Kind: kind.Name)))
        .ToLookup(static letter => letter.Key, static letter => (letter.Toy, letter.Kind));

    /// <param name="shape">The character behind the letter.</param>
    public static Toy Find(char letter, char shape, int width, int height)
    {
        (ToyLetter Toy, string Kind)[] toys = [.. s_letters[$"{letter}"]];
        if (toys.Length == 0) throw new SketchException($"'{letter}' is no toy.");
        if (toys.Length > 1) throw new SketchException($"'{letter}' is the letter of {toys[0].Kind} and of {toys[1].Kind}.");
        var toy = toys[0].Toy;
        if (shape is not (' ' or '-')) return FindShape(letter, toy, shape);

        int length = Math.Max(width, height);
        bool isLarge = width > 1 && width == height, isLong = length > 1 && Math.Min(width, height) == 1;
        string family = (length == 1 ? toy.Single : isLarge ? toy.Large : isLong ? toy.Long : null)
            ?? throw new SketchException($"there is no '{letter}' of {width} by {height}.");
        bool isTurned = isLong && toy.IsUpright != height > 1;
        return new Toy($"{family}_{length}", new Vector3(width, height, isLarge ? width : 1), new Vector3(0, 0, isTurned ? 90 : 0));
    }

    static Toy FindShape(char letter, ToyLetter toy, char shape)
    {
        if (toy.Single?.StartsWith(Block, StringComparison.Ordinal) != true)
            throw new SketchException($"only blocks have shapes, not '{letter}'.");
        string colour = toy.Single[Block.Length..];
        return shape switch
        {
            '^' => new Toy($"Roof{colour}_1", Vector3.One),
            '*' => new Toy($"Disc{colour}_1", Vector3.One),
            '/' => new Toy($"Wedge{colour}_1", Vector3.One),
            '\\' => new Toy($"Wedge{colour}_1", Vector3.One, new Vector3(0, 180, 0)),
            _ => throw new SketchException($"'{shape}' behind '{letter}' is no shape."),
        };
    }
}
