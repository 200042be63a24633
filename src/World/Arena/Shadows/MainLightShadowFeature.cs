using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Fits the sun's shadow map to what this object's camera sees of the level, which makes shadows sharper.</summary>
[ExecutionOrder(ArenaSpace.WakeOrder)]
public sealed class MainLightShadowFeature : Component
{
    /// <summary>How high above the floor things cast and receive shadows.</summary>
    [Authored] float m_contentHeight = 12;

    /// <summary>Distances from the camera at which shadows begin and end.</summary>
    [Authored] float m_nearDistance, m_shadowDistance = 60;

    /// <summary>See <see cref="SunLight.MinMaxTile"/>.</summary>
    [Authored] int m_minMaxTile = 2;

    readonly MainLightShadowFit m_fit = new();
    Camera? m_camera;

    public override void OnCreate() => m_camera = Get<Camera>();

    public override void OnLateUpdate()
    {
        var sun = SunLight.Current;
        if (sun == null || m_camera == null) return;
        sun.MinMaxTile = m_minMaxTile;
        sun.ShadowBox = (ArenaSpace.FloorHeight ?? LowestTableTop()) is { } floor
            ? m_fit.Apply(m_camera, sun.View, new MainLightShadowFit.Slab(
                floor, MathF.Max(m_contentHeight, 0.5f), m_nearDistance, MathF.Min(m_camera.FarClip, m_shadowDistance),
                DrawQuality.Current.ShadowMapSize, sun.StockSide))
            : null;
    }

    public override void OnDisable()
    {
        if (SunLight.Current != null) (SunLight.Current.ShadowBox, SunLight.Current.MinMaxTile) = (null, 0);
    }

    static float? LowestTableTop()
    {
        float? lowest = null;
        for (int i = 0; i < Platform.Alive.Count; i++)
        {
            var top = Platform.Alive[i] is Table table ? table.SurfaceRenderer : null;
            if (top != null && top.IsActiveAndEnabled) lowest = MathF.Min(lowest ?? float.PositiveInfinity, top.Bounds.Max.Y);
        }

        return lowest;
    }
}
