using System.Numerics;
using Core.Gameplay;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// Keeps the hint's hole around the level's toys and its hand on one of them, whatever the shape of the window.
/// </summary>
public sealed class ToySpotlight : Component
{
    [Authored] Rect m_hole = null!;
    [Authored] Rect m_hand = null!;

    /// <summary>Added to the size of the ellipse that goes through the corners of the toys' bounds.</summary>
    [Authored] Vector2 m_margin = new(120, 140);

    /// <summary>Where the hand points, as a share of the toys' bounds: low hits topple most.</summary>
    [Authored] Vector2 m_aim = new(0.5f, 0.25f);

    public override void OnEnable() => OnUpdate();

    public override void OnUpdate()
    {
        if (MeasureToys() is not { } toys) return;
        m_hole.AnchoredPosition = toys.Center;
        m_hole.SizeDelta = toys.Size * MathF.Sqrt(2) + m_margin;
        m_hand.AnchoredPosition = toys.At(m_aim);
    }

    Area? MeasureToys()
    {
        var camera = LevelController.Instance != null ? LevelController.Instance.GameplayCamera : null;
        if (camera == null || !Owner.TryGet(out Rect? overlay)) return null;
        Area? bounds = null;
        for (int i = 0; i < Obstacle.Alive.Count; i++)
        {
            var toy = Obstacle.Alive[i];
            var reach = toy.Size with { Z = 0 } / 2;
            overlay.TryFromScreen(camera.WorldToScreen(toy.Owner.Position - reach).AsVector2(), out var min);
            overlay.TryFromScreen(camera.WorldToScreen(toy.Owner.Position + reach).AsVector2(), out var max);
            bounds = bounds?.With(Area.Between(min, max)) ?? Area.Between(min, max);
        }

        return bounds;
    }
}
