using Engine.Content;

namespace Foundation.UIStates;

/// <summary>Identifies one screen or popup, whether it exists yet or not. All assets of one name are the same identity.</summary>
public sealed class UIIdentity : DataAsset
{
    UIIdentityOwner? m_owner;
    AssetHandle<SceneObject>? m_loadHandle;

    /// <summary>Makes the screen when it is first shown. Its top object has a <see cref="UIIdentityOwner"/>.</summary>
    [Authored] public TemplateReference? PrefabReference { get; set; }

    [Authored] public ReleaseMode ReleaseOnHide { get; set; }

    /// <summary>The canonical instance among all assets of this name.</summary>
    public UIIdentity Original => Originals.Of(this);

    /// <summary>The screen itself, as long as there is one.</summary>
    public UIIdentityOwner? Owner
    {
        get => Original.m_owner;
        internal set => Original.m_owner = value;
    }

    /// <summary>Holds the template as long as a screen made of it is there.</summary>
    internal AssetHandle<SceneObject>? LoadHandle
    {
        get => Original.m_loadHandle;
        set
        {
            Original.m_loadHandle?.Release();
            Original.m_loadHandle = value;
        }
    }
}
