using Engine.Content;
using Engine.Drawing;
using Engine.Languages;

namespace Core.Gameplay;

/// <summary>
/// Everything that the game says, shows and draws of a kind of toy. Each is a file of content/toy-kinds, and is named like its
/// <see cref="ObstacleType"/>. Toys that players take for a kind of their own name another file as their "kind".
/// </summary>
public sealed class ToyKind : DataAsset
{
    const string Folder = "toy-kinds";

    static ToyKind[]? s_all;

    [Authored] AssetReference<Sprite> m_icon = new("");

    public static IReadOnlyList<ToyKind> All => s_all ??= [.. ContentFiles.List(Folder, ".xml")
        .Select(static file => Assets.Find<ToyKind>(Path.ChangeExtension(file, null))).OfType<ToyKind>()];

    /// <summary>Of the name in the plural, as within a sentence.</summary>
    [Authored] public string NameKey { get; private set; } = "";

    public string Label => Localization.Get("UI", NameKey);

    /// <summary>Loaded when it is first shown.</summary>
    public Sprite? Icon => Assets.Find<Sprite>(m_icon.Key);

    [Authored] public ObstacleTutorialConfig.Entry Introduction { get; private set; } = new();

    /// <summary>What it leaves where it falls into sand.</summary>
    [Authored] public SandPrint Print { get; private set; }

    /// <summary>The letters of the levels' sketches that stand for it.</summary>
    [Authored] public Dictionary<string, ToyLetter> Letters { get; private set; } = [];

    public static ToyKind? Of(ObstacleType type)
    {
        string name = $"{type}";
        return All.FirstOrDefault(kind => kind.Name == name);
    }

    public override void OnLoaded() => Introduction.Subject = Name;
}

public enum SandPrint { Round, Box, Cylinder }

/// <summary>The families of templates that a letter stands for.</summary>
public sealed class ToyLetter
{
    /// <summary>For one cell.</summary>
    [Authored] public string? Single { get; private set; }

    [Authored] public string? Long { get; private set; }

    /// <summary>For as many cells each way.</summary>
    [Authored] public string? Large { get; private set; }

    /// <summary>The long ones are modelled standing, not lying.</summary>
    [Authored] public bool IsUpright { get; private set; }
}
