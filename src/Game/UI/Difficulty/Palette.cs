using Engine.Drawing;
using Engine.UI;

namespace Core.UI.Palettes;

/// <summary>Says what something looks like on levels of each difficulty.</summary>
public abstract class Palette : DataAsset;

/// <summary>A value for each difficulty that is listed, and one for all others.</summary>
public abstract class Palette<T> : Palette
{
    [Authored] List<KeyValue<LevelDifficulty, T>> m_configs = [];
    [Authored] T? m_defaultConfig;

    /// <summary>The first entry wins where a difficulty is listed twice.</summary>
    public T? GetConfig(LevelDifficulty difficulty)
    {
        foreach (var config in m_configs)
        {
            if (config.Key == difficulty) return config.Value;
        }

        return m_defaultConfig;
    }
}

/// <summary>An entry of an authored list that maps keys to values.</summary>
public sealed class KeyValue<TKey, TValue> where TKey : struct
{
    [Authored] public TKey Key { get; set; }

    [Authored] public TValue? Value { get; set; }
}

/// <summary>A sprite for each difficulty.</summary>
public sealed class SpritePalette : Palette<Sprite>;

/// <summary>A text style for each difficulty.</summary>
public sealed class MaterialPalette : Palette<TextStyle>;

/// <summary>The difficulties on which something is shown.</summary>
public sealed class GameObjectVisibilityPalette : Palette<bool>;
