using Engine.Content;
using Engine.Drawing;
using Engine.Objects;

namespace Foundation;

/// <summary>Binds an atlas to sprites that refer to it by another name.</summary>
public sealed class SpriteAtlasBinding
{
    SpriteAtlas? m_atlas;
    Action<SpriteAtlas>? m_onAtlasLoaded;

    [Authored] public AssetReference<SpriteAtlas> AtlasRef { get; set; } = new("");

    /// <summary>The paths of atlases that aren't there, as sprites name them.</summary>
    [Authored] public List<string> Tags { get; set; } = [];

    /// <summary>Calls back once: now if the atlas is there already.</summary>
    public event Action<SpriteAtlas> OnAtlasLoaded
    {
        add
        {
            if (m_atlas != null) value(m_atlas);
            else m_onAtlasLoaded += value;
        }
        remove => m_onAtlasLoaded -= value;
    }

    public void NotifyAtlasLoaded(SpriteAtlas atlas)
    {
        m_atlas = atlas;
        var waiting = m_onAtlasLoaded;
        m_onAtlasLoaded = null;
        waiting?.Invoke(atlas);
    }
}
