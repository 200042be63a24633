using System.Numerics;
using Core.Boosters;
using Core.Gameplay;
using Driver;
using Engine.Dynamics;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;

namespace Levels;

/// <summary>
/// Uses a booster on the few toys that are left of a level, each time at one that can be seen, and names the uses that touch none:
/// among many toys a ball that starts or flies wrong still finds some other on its way.
/// </summary>
sealed class LateShots(LevelStand stand, Order order, LevelData level)
{
    const int UsesInPlay = 4;

    const int LeastToys = 2, AimAttempts = 12;

    /// <summary>How many frames a finger stays on the screen, a shot may have to wait, and a booster's show takes at most.</summary>
    const int TouchFrames = 3, RestFrames = 5 * 60, ShowFrames = 7 * 60;

    const float RestSpeed = 0.5f;

    /// <summary>A toy is touched when its speed changes by more than this within a frame.</summary>
    const float Jolt = 1.2f;

    /// <summary>The share of its toys that a stage keeps, in one play after the other.</summary>
    static readonly float[] s_sharesLeft = [0.4f, 0.2f, 0.08f];

    readonly Dictionary<Obstacle, Vector3> m_velocities = [];
    int m_toysBefore;

    static LevelController Controller => LevelController.Instance!;

    static BallController Cannon => BallController.Instance!;

    /// <param name="booster">Null for plain balls.</param>
    public Outcome Try(Booster? booster)
    {
        string name = booster != null ? booster.Id : "ball";
        bool isPreLevel = booster != null && booster.IsPreLevel;
        var stages = LevelStand.StagesOf(level).ToList();
        var vain = new List<string>();
        int uses = 0;
        foreach (var (play, share) in s_sharesLeft.Index())
        {
            var random = new Rng((ulong)(order.Number * s_sharesLeft.Length + play + 1));
            ThinOut(stages[play % stages.Count], isPreLevel ? 1 : share, random);
            for (int left = isPreLevel ? 1 : UsesInPlay; left > 0 && WaitForRest(); left--)
            {
                if (!Use(booster, random, out string aim)) break;
                uses++;
                if (!TouchesToy()) vain.Add($"{order.Number,3} {name} touches no toy, {aim} in play {play + 1}");
            }
        }

        return new Outcome(name, uses, vain);
    }

    /// <summary>Takes toys away wherever they stand. What stood on them falls.</summary>
    void ThinOut(LevelData stage, float share, Rng random)
    {
        Trial.Open(stand, stage, order.Number, Trial.PlentyOfBalls);
        Controller.CurrentLevel!.ReleaseSpawnStabilization();
        var toys = Obstacle.Alive.ToList();
        int kept = Math.Max((int)(toys.Count * share), LeastToys);
        while (toys.Count > kept)
        {
            int index = random.Below(toys.Count);
            toys[index].Vanish(0, null, false, 1, -1);
            toys.RemoveAt(index);
        }

        foreach (var toy in toys)
        {
            if (toy.Body != null) toy.Body.WakeUp();
        }

        QuietGame.RunSeconds(0.5);
    }

    /// <returns>False if the level has ended.</returns>
    static bool WaitForRest()
    {
        Controller.MovesRemaining = Trial.PlentyOfBalls;
        for (int frame = 0; frame < RestFrames && !LevelPlayer.IsOver && !(Cannon.CanShoot && AllRest()); frame++)
            QuietGame.RunFrames(1);
        return !LevelPlayer.IsOver && Cannon.CanShoot;
    }

    static bool AllRest() => !Cannon.HasBallInPlay && Obstacle.Alive.All(Rests);

    static bool Rests(Obstacle toy) => toy.Body == null || toy.Body.Velocity.Length() < RestSpeed;

    /// <returns>
    /// False if nothing was paid: the booster has nothing to do, or the tap shot nothing, since free shots ended meanwhile or the edge
    /// of a moving table came before the toy.
    /// </returns>
    static bool Use(Booster? booster, Rng random, out string aim)
    {
        aim = "aimed at the level";
        if (booster != null)
        {
            LevelPlayer.Use(booster);
            if (booster.IsPreLevel) return true;
            if (booster.IsSequence) return BoosterManager.Instance!.SequenceRunning;
        }

        for (int frame = 0; frame < RestFrames; frame++)
        {
            QuietGame.RunFrames(1);
            if (!Cannon.CanShoot || Target.Pick(random) is not { } target) continue;
            var loaded = Cannon.LoadedBall;
            aim = $"aimed at {target.Toy.Owner.Name} at {target.Toy.Owner.Position:0.0}";
            PlayerInput.Report(new InputEvent(InputKind.TouchBegan, Touch.MouseId, target.Point));
            QuietGame.RunFrames(TouchFrames);

            // Whoever sees a machine come before the toy waits until it has passed.
            bool isSeen = target.IsSeen;
            PlayerInput.Report(new InputEvent(isSeen ? InputKind.TouchEnded : InputKind.TouchCancelled, Touch.MouseId, target.Point));
            QuietGame.RunFrames(1);
            if (isSeen) return Cannon.LoadedBall != loaded;
        }

        return false;
    }

    /// <summary>Also true if a machine stops the ball, which is what it stands there for.</summary>
    bool TouchesToy()
    {
        m_velocities.Clear();
        m_toysBefore = Controller.LevelObstaclesLeft;
        for (int frame = 0; frame < ShowFrames; frame++)
        {
            if (IsAnyToyTouched() || Witness.SeesHit()) return true;
            QuietGame.RunFrames(1);
        }

        return false;
    }

    bool IsAnyToyTouched()
    {
        bool isTouched = Controller.LevelObstaclesLeft < m_toysBefore;
        foreach (var toy in Obstacle.Alive)
        {
            var velocity = Vector3.Zero;
            foreach (var part in toy.Owner.GetAllBelow<Rigidbody>()) velocity += part.Velocity;
            if (m_velocities.TryGetValue(toy, out var before)) isTouched |= Vector3.Distance(velocity, before) > Jolt;
            m_velocities[toy] = velocity;
        }

        return isTouched;
    }

    /// <param name="Vain">A line for each use that touched no toy.</param>
    public sealed record Outcome(string Booster, int Uses, List<string> Vain);

    /// <summary>A toy and a point on the screen that shows it.</summary>
    readonly record struct Target(Obstacle Toy, Vector2 Point)
    {
        static readonly int s_mask = ~Layers.Mask("Ball", "Ground", "BrokenPieces");

        public bool IsSeen => Physics.Raycast(Controller.GameplayCamera!.ScreenToRay(Point), out var hit, layers: s_mask)
            && hit.Collider.Owner.GetAbove<Obstacle>() == Toy;

        /// <summary>Any spot of any toy, which on a moving table stands still for a moment where the table turns back.</summary>
        public static Target? Pick(Rng random)
        {
            var camera = Controller.GameplayCamera!;
            var toys = ToyBox.AllOf(Controller.CurrentLevel!).FindAll(static toy => Rests(toy.Obstacle));
            for (int attempt = toys.Count * AimAttempts; attempt > 0; attempt--)
            {
                var (toy, box) = toys[random.Below(toys.Count)];
                var share = new Vector3(random.Range(0f, 1f), random.Range(0f, 1f), random.Range(0f, 1f));
                var target = new Target(toy, camera.WorldToScreen(box.Min + box.Size * share).AsVector2());
                if (target.IsSeen) return target;
            }

            return null;
        }
    }

    /// <summary>Sits on a ball that flies, and tells whether it first hit anything but a table or the ground.</summary>
    sealed class Witness : Component
    {
        bool m_hasTouched, m_hasHit;

        public static bool SeesHit()
        {
            bool isHit = false;
            foreach (var ball in Scenes.FindComponents<Ball>())
            {
                if (!ball.Owner.TryGet<Witness>(out var witness)) witness = ball.Owner.Add<Witness>();
                isHit |= witness.m_hasHit;
            }

            return isHit;
        }

        public override void OnContactBegin(in Contact contact)
        {
            int scenery = Layers.Mask("LevelPlatform", "BallPlatform", "Ground", "Ball");
            m_hasHit |= !m_hasTouched && !Layers.Contains(scenery, contact.Other.Owner.Layer);
            m_hasTouched = true;
        }
    }
}
