using Engine.Loop;

namespace Foundation.ParticleEffects;

/// <summary>Advances all effect players once a frame, in parallel.</summary>
static class ParticleEffectManager
{
    static readonly List<ParticleEffectPlayer> s_activePlayers = [];

    static ParticleEffectManager() => FrameLoop.Add(FrameStep.Effects, 1, Update);

    public static void RegisterPlayer(ParticleEffectPlayer player) => s_activePlayers.Add(player);

    public static void UnregisterPlayer(ParticleEffectPlayer player) => s_activePlayers.Remove(player);

    static void Update()
    {
        foreach (var player in s_activePlayers) player.ScheduleJobs(Time.Delta);
        foreach (var player in s_activePlayers) player.CompleteJobs();
    }
}
