using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Gives some of an effect's particles the colour of the toy that they come off. Goes on the effect's root.</summary>
public sealed class ToyColorVfx : Component
{
    [Authored] readonly List<ParticleSystem> m_paintedSystems = [];

    /// <param name="effect">A fresh copy of a template: only it is changed.</param>
    /// <param name="toy">The object that holds the toy's model.</param>
    public static void Apply(SceneObject? effect, SceneObject? toy)
    {
        if (effect == null || toy == null || !effect.TryGet(out ToyColorVfx? painter)) return;
        var model = toy.GetBelow<MeshRenderer>();
        if (model == null || model.Material is not ToyMaterial paint) return;
        foreach (var system in painter.m_paintedSystems) system.OwnEffect().Color = paint.BaseColor;
    }
}
