using Core.Gameplay;
using Engine.Loop;

namespace Core.Boosters;

public sealed partial class FairyDustBooster
{
    /// <summary>The state of one use of the wand. Its waits end in the same frame as the attempt.</summary>
    sealed class Show
    {
        public Show(LevelController controller, Level level)
        {
            (Controller, Level) = (controller, level);
            Lift = Create<FairyDustLift>();
        }

        public LevelController Controller { get; }

        public Level Level { get; }

        public string? SessionId { get; } = LevelController.SessionId;

        public FairyDustLift Lift { get; }

        public FairyDustGlow? Glow { get; set; }

        public List<FairyDustHitTrail> Trails { get; } = [];

        public bool IsOver { get; private set; }

        /// <summary>The attempt in which it began is still being played.</summary>
        public bool Holds => Level != null && SessionId == LevelController.SessionId;

        /// <summary>Creates the component on a new object in the level's scene.</summary>
        public T Create<T>() where T : Component, new()
        {
            var holder = new SceneObject(typeof(T).Name);
            if (Controller.Owner.Scene is { } scene) Scenes.Move(holder, scene);
            return holder.Add<T>();
        }

        public void Reveal(Obstacle? toy)
        {
            if (toy != null && Glow != null) Glow.Reveal(toy);
        }

        public bool AllTrailsLanded() => Trails.TrueForAll(static trail => trail == null || trail.Landed);

        public Promise Wait(float seconds) => WaitUntil(static () => false, seconds);

        public async Promise WaitUntil(Func<bool> isDone, float atMostSeconds)
        {
            double deadline = Time.Now + atMostSeconds;
            while (Holds && !isDone() && Time.Now < deadline) await Promise.Yield();
        }

        public void End()
        {
            IsOver = true;
            if (Lift != null) Lift.Finish();
            if (Glow != null) Glow.Finish();
            foreach (var trail in Trails)
            {
                if (trail != null && !trail.Landed) trail.Abort();
            }
        }
    }
}
