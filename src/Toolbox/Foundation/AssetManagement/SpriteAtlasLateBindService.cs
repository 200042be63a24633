using Engine.Content;
using Engine.Drawing;
using Foundation.Asynchronous;

namespace Foundation;

/// <summary>Supplies sprites with atlases that lie elsewhere than their paths say, such as in a downloaded bundle.</summary>
public sealed class SpriteAtlasLateBindService : Service<SpriteAtlasLateBindService>
{
    readonly HashSet<string> m_reportedUnboundTags = new(StringComparer.Ordinal);

    [Authored] bool m_enableBinding = true;

    /// <summary>The first one that has a tag serves it.</summary>
    [Authored] List<SpriteAtlasBinding> m_bindings = [];

    /// <summary>Never answered, whatever the bindings say.</summary>
    [Authored] public List<string> IgnoreTags { get; set; } = [];

    public override void OnCreate()
    {
        base.OnCreate();
        if (m_enableBinding) SpriteAtlas.Requested += OnAtlasRequested;
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        for (int i = 0; i < m_bindings.Count; i++) LoadAtlas(i).Forget();
    }

    public SpriteAtlasBinding? FindBinding(string tag) => m_bindings.Find(binding => binding.Tags.Contains(tag));

    /// <summary>As <see cref="FindBinding"/>, but reports a tag that has none.</summary>
    public SpriteAtlasBinding? GetBinding(string tag)
    {
        var binding = FindBinding(tag);
        if (binding == null)
            Log.Exception(new KeyNotFoundException("SpriteAtlasLateBindService: No binding found for tag " + tag));
        return binding;
    }

    public void OnAtlasRequested(string tag, Action<SpriteAtlas> callback)
    {
        if (IgnoreTags.Contains(tag)) return;
        if (FindBinding(tag) is { } binding) binding.OnAtlasLoaded += callback;
        else if (m_reportedUnboundTags.Add(tag))
            Log.Warning($"SpriteAtlasLateBindService: no binding for tag {tag}; left to its own bundle.");
    }

    async Promise LoadAtlas(int index)
    {
        var binding = m_bindings[index];
        var load = binding.AtlasRef.Load();
        try
        {
            binding.NotifyAtlasLoaded(await load.ToPromise());
        }
        catch (Exception e)
        {
            Log.Exception(new InvalidOperationException(
                $"SpriteAtlasLateBindService: Failed to load atlas at index {index}, "
                + $"{load.Status}, {e.GetBaseException().Message}", e));
        }
    }
}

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
        Listeners.Notify(waiting, atlas);
    }
}
