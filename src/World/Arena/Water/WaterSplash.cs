using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>The splash of something that falls into the water: larger and richer the harder it lands.</summary>
public sealed class WaterSplash : Component
{
    [Authored] float m_minScale = 0.55f, m_maxScale = 1.6f;
    [Authored] float m_minCountScale = 0.5f, m_maxCountScale = 1.5f;

    /// <summary>How much larger the splash gets with each further cell of the body's length.</summary>
    [Authored] float m_scalePerCell;

    /// <summary>Plays alone as a ripple.</summary>
    [Authored] ParticleSystem? m_ring;

    List<ParticleSystem> m_systems = [];

    /// <summary>The authored counts of each system's bursts.</summary>
    MinMaxCurve[][] m_baseBursts = [];

    public bool IsPlaying => m_systems.Exists(static system => system.IsAlive(withChildren: false));

    public override void OnCreate()
    {
        m_systems = Owner.GetAllBelow<ParticleSystem>(includeInactive: true);
        m_baseBursts =
            [.. m_systems.Select(static system => system.OwnEffect().Emission.Bursts.Select(static b => b.Count).ToArray())];
    }

    /// <param name="strength">From 0 to 1.</param>
    /// <param name="length">Of the body, in cells.</param>
    public void Play(float strength, int length = 1)
    {
        strength = Math.Clamp(strength, 0, 1);
        Owner.LocalScale = new Vector3(float.Lerp(m_minScale, m_maxScale, strength) * (1 + m_scalePerCell * (length - 1)));
        foreach (var system in m_systems) Restart(system, float.Lerp(m_minCountScale, m_maxCountScale, strength));
    }

    public void PlayRipple(float size)
    {
        if (m_ring == null)
        {
            Play(0);
            return;
        }

        Owner.LocalScale = new Vector3(MathF.Max(0.05f, size));
        Restart(m_ring, 1);
    }

    public void Cut()
    {
        foreach (var system in m_systems) system.Stop(withChildren: false, clear: true);
    }

    /// <summary>Logs the live particles that <see cref="Cut"/> would remove, to help find pools that are too small.</summary>
    public void ReportLiveParticles(string context)
    {
        var live = m_systems.FindAll(static system => system.ParticleCount > 0);
        if (live.Count == 0) return;
        string list = string.Join(", ", live.Select(static system => $"{system.Owner.Name}:{system.ParticleCount}"));
        Log.Warning($"[WaterSplash] {Owner.Name}.{context} is clearing {live.Sum(static system => system.ParticleCount)} "
            + $"live particles ({list}) — a splash was cut short.", Owner);
    }

    void Restart(ParticleSystem system, float countScale)
    {
        system.Stop(withChildren: false, clear: true);
        int index = m_systems.IndexOf(system);
        var bursts = system.OwnEffect().Emission.Bursts;
        for (int i = 0; index >= 0 && i < bursts.Count; i++) bursts[i].Count = ScaleCount(m_baseBursts[index][i], countScale);
        system.Play(withChildren: false);
    }

    static MinMaxCurve ScaleCount(MinMaxCurve count, float factor)
    {
        return count.Mode switch
        {
            MinMaxMode.Constant => new MinMaxCurve(Whole(count.ConstantMax)),
            MinMaxMode.TwoConstants => new MinMaxCurve(Whole(count.ConstantMin), Whole(count.ConstantMax)),
            _ => count.Scale(factor),
        };

        float Whole(float number) => MathF.Max(0, MathF.Round(number * factor));
    }
}
