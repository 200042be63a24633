using System.Collections;
using Engine.Logging;
using Engine.Objects;

namespace Engine.Loop;

/// <summary>All running routines, resumed in the order in which they were started.</summary>
public static class Routines
{
    static readonly List<Routine> s_routines = [];

    /// <summary>Runs the routine up to its first wait. Without an owner it goes on across scenes.</summary>
    public static Routine Start(IEnumerator steps, Component? owner = null)
    {
        var routine = new Routine(steps, owner);
        bool isGone = !ReferenceEquals(owner, null) && owner.IsTornDown;
        if (isGone || (owner != null && !owner.Owner.IsActive))
        {
            EngineLog.Error($"{owner} is {(isGone ? "destroyed" : "inactive")} and can't start a routine.", owner);
            routine.Stop();
            return routine;
        }

        // Listed before its first step, which may already stop it by switching its owner off.
        s_routines.Add(routine);
        Step(routine);
        return routine;
    }

    internal static void StopAll(Component owner)
    {
        foreach (var routine in s_routines)
        {
            if (ReferenceEquals(routine.Owner, owner)) routine.Stop();
        }
    }

    internal static void Resume()
    {
        // Routines that begin during the pass have had their first step already.
        int count = s_routines.Count;
        for (int i = 0; i < count; i++)
        {
            var routine = s_routines[i];
            if (!routine.IsDone) Step(routine, mayWait: true);
        }

        s_routines.RemoveAll(static r => r.IsDone);
    }

    internal static void ResumeAfterPhysics() => ResumeWaitingFor(Wait.ForPhysicsStep);

    internal static void ResumeAtFrameEnd() => ResumeWaitingFor(Wait.ForFrameEnd);

    internal static void Clear() => s_routines.Clear();

    static void ResumeWaitingFor(Wait moment)
    {
        int count = s_routines.Count;
        for (int i = 0; i < count; i++)
        {
            var routine = s_routines[i];
            if (!routine.IsDone && ReferenceEquals(routine.WaitsFor, moment)) Step(routine);
        }
    }

    static void Step(Routine routine, bool mayWait = false)
    {
        try
        {
            if (!mayWait || routine.WaitIsOver) routine.Step();
        }
        catch (Exception e)
        {
            routine.Stop();
            string owner = routine.Owner != null ? routine.Owner.GetType().Name : "nobody";
            EngineLog.Exception(new CallbackException($"Exception in a routine of {owner}", e), routine.Owner);
        }
    }
}
