using Engine.Logging;

namespace Engine.Drawing;

/// <summary>Advances all running particle systems once a frame.</summary>
static class ParticleLoop
{
    static readonly List<ParticleSystem> s_systems = [];

    public static void Add(ParticleSystem system) => s_systems.Add(system);

    public static void Remove(ParticleSystem system) => s_systems.Remove(system);

    /// <summary>From the last to the first, since a finished system may leave.</summary>
    public static void Update()
    {
        for (int i = s_systems.Count - 1; i >= 0; i--)
        {
            if (i >= s_systems.Count) continue;
            var system = s_systems[i];
            try { system.Advance(); }
            catch (Exception e) { EngineLog.CallbackFailed(system, nameof(ParticleSystem.Advance), e); }
        }
    }

    /// <summary>Collects the light of all particles.</summary>
    public static void Shine(ref PointLights lamps)
    {
        foreach (var system in s_systems)
        {
            if (system.ParticleCount > 0) system.Shine(ref lamps);
        }
    }
}
