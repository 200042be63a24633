using Engine.Content;
using Engine.Objects;

namespace Foundation.UIStates;

/// <summary>Stands for one screen or popup, whether it exists yet or not.</summary>
public sealed class UIIdentity : DataAsset
{
    /// <summary>Makes the screen when it is shown for the first time. Its top object has a <see cref="UIIdentityOwner"/>.</summary>
    [Authored] public TemplateReference? PrefabReference { get; set; }

    [Authored] public ReleaseMode ReleaseOnHide { get; set; }

    /// <summary>The screen itself, as long as there is one.</summary>
    public UIIdentityOwner? Owner { get; internal set; }
}
