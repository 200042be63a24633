using System.Numerics;
using Core.Gameplay;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;

namespace Driver;

/// <summary>
/// Does anything at any time in each level, and then aims well: whatever is left can be won with enough balls. A <see cref="Watcher"/>
/// looks on.
/// </summary>
sealed class RandomPlayer(Steps steps, int seed)
{
    /// <summary>In seconds: how long a level is played at random, and how long it may take to be won from there.</summary>
    const float LongestMess = 60, LongestEnd = 400;

    const int PlentyOfBalls = 90;

    /// <summary>In cells: a ball that only grazes a toy shifts it, but doesn't throw it off.</summary>
    const float Scatter = 0.9f;

    static readonly string[] s_boosters = ["BigBall", "Piercing", "FairyDust", "InfiniteMoves"];
    static readonly string[] s_sizes = ["540x960", "1920x820", "800x600"];

    readonly Rng m_random = new((ulong)seed);

    [Command("play random SEED LEVELS", "wins so many levels, each after shots, boosters, bought balls and restarts at random")]
    static void Play(Session session, int seed, int levels)
    {
        var steps = new Steps(session);
        var player = new RandomPlayer(steps, seed);
        steps.Play($"watch");
        for (; levels > 0; levels--) player.PlayLevel();
    }

    void PlayLevel()
    {
        steps.Play($"find level");
        if (m_random.Chance(0.3f)) steps.Play($"use Barrage");
        int end = Time.Frame + Session.FramesIn(m_random.Range(5, LongestMess));
        while (Time.Frame < end && LevelCommands.State != AttemptState.Won) DoAnything();
        if (LevelCommands.State == AttemptState.OutOfMoves) steps.Play($"tap PlayOnButton");
        if (LevelCommands.State == AttemptState.Won) return;
        steps.Play($"find level");
        steps.Play($"set Int_RemainingMoves {PlentyOfBalls}");
        steps.Play($"play {LongestEnd}");
    }

    void DoAnything()
    {
        if (LevelCommands.State == AttemptState.OutOfMoves && m_random.Chance(0.7f)) steps.Play($"tap PlayOnButton");
        else if (Person.IsCovered || LevelCommands.State == AttemptState.None) steps.Play($"find level");
        else
        {
            switch (m_random.Below(100))
            {
                case < 35: steps.Play($"shoot {m_random.Range(0.5f, 8):0.#} {m_random.Below(1000)}"); break;
                case < 55: steps.Play($"tap {AnyToy()}"); break;
                case < 65: steps.Play($"tap both {AnyToy()} {AnyToy()}"); break;
                case < 90: steps.Play($"use {m_random.Any(s_boosters)}"); break;
                case < 94: steps.Play($"set Int_RemainingMoves 1"); break;
                case < 97: steps.Play($"size {m_random.Any(s_sizes)}"); break;
                case < 98: steps.Play($"away 1m"); break;
                default: steps.Play($"option Fail_Level"); break;
            }
        }

        steps.Wait(1 + (int)(60 * MathF.Pow(m_random.Value, 3)));
    }

    /// <summary>A place on one or beside it.</summary>
    string AnyToy()
    {
        var toys = LevelController.Instance!.CurrentStageRoot!.GetAllBelow<Obstacle>();
        var place = toys.Count > 0 ? m_random.Any(toys).Owner.Position : Vector3.Zero;
        place += new Vector3(m_random.Range(-Scatter, Scatter), m_random.Range(-Scatter, Scatter), 0);
        return Steps.At(LevelController.Instance.GameplayCamera!.WorldToScreen(place).AsVector2());
    }
}
