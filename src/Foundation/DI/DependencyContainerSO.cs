using Engine.Objects;

namespace Foundation;

/// <summary>Names a <see cref="DependencyContainer"/>, so that scene components can share it.</summary>
public sealed class DependencyContainerSO : DataAsset
{
    public DependencyContainer Container => DependencyContainer.GetOrCreate(Name);
}
