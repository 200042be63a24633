using Engine.Drawing;

namespace Foundation.ParticleSystems;

/// <summary>
/// An effect that is put together from pooled particle systems. It is authored like any other, as an object with
/// <see cref="ParticleSystem"/>s; its other components are ignored.
/// </summary>
public sealed class ParticleSystemTemplateAsset : DataAsset
{
    [Authored] SceneObject? m_source;

    public ParticleSystemTemplate? RootTemplate { get; set; }

    public override void OnLoaded()
    {
        if (m_source != null) RootTemplate = BuildHierarchy(m_source);
    }

    /// <summary>Null if there is no particle system at or below the object. Branches without any are left out.</summary>
    public static ParticleSystemTemplate? BuildHierarchy(SceneObject source)
    {
        var template = new ParticleSystemTemplate();
        template.Build(source);
        foreach (var child in source.Children)
        {
            if (BuildHierarchy(child) is { } below) template.Children.Add(below);
        }

        return source.TryGet<ParticleSystem>(out _) || template.Children.Count > 0 ? template : null;
    }
}
