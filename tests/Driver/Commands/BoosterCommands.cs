using Core;
using Core.Boosters;
using Engine.Content;
using Engine.Objects;

namespace Driver;

/// <summary>Boosters, for scripts that open a level without the menu.</summary>
static class BoosterCommands
{
    [Command("bring BOOSTER", "chooses it for the level that is about to start, such as Barrage")]
    static void Bring(Session session, string name)
    {
        var booster = Assets.Load<Booster>("features/boosters/" + name);
        BoosterManager.SetPreLevelArmed(booster, on: true, free: false);
        if (!BoosterManager.IsPreLevelArmed(booster)) throw session.Failure($"{name} can't be chosen");
    }

    [Command("use BOOSTER", "one more than the player has, as soon as the cannon is ready")]
    public static void Use(Session session, string name)
    {
        session.TryRunUntil(static () => BoosterManager.Instance!.CanArm, 2);
        LevelPlayer.Use(Assets.Load<Booster>("features/boosters/" + name));
        session.RunFrame();
    }

    [Command("confirm BOOSTER", "opens the popup that asks before it is used")]
    static void Confirm(Session session, string name) =>
        UIController.Instance!.ShowUseBooster(true, Assets.Load<Booster>("features/boosters/" + name));

    [Topic("boosters", "armed, running, canArm, bombs", OnRequest = true)]
    static object? Boosters()
    {
        var manager = BoosterManager.Instance;
        return manager == null ? null : new
        {
            Armed = manager.Armed != null ? manager.Armed.Id : null,
            Running = manager.SequenceRunning || manager.EffectActive,
            manager.CanArm,
            Bombs = Scenes.FindComponents<BarrageBomb>().Count,
        };
    }
}
