using Jitter2.Dynamics;

namespace Engine.Dynamics;

/// <summary>Physics statistics for the developers' panel. Operations are counted per frame.</summary>
static class Counters
{
    public static readonly string[] Names =
    [
        "Physics Used Memory", "Active Dynamic Bodies", "Active Kinematic Bodies", "Static Colliders", "Rigidbody", "Contacts",
        "Trigger Overlaps", "Active Constraints", "Physics Queries", "Broadphase Adds/Removes", "Narrowphase Touches",
        "Colliders Synced", "Rigidbodies Synced",
    ];

    static readonly long[] s_done = new long[Enum.GetValues<Work>().Length];
    static readonly long[] s_doneLastFrame = new long[s_done.Length];

    public enum Work
    {
        Query,
        TreeChange,
        SyncedCollider,
        SyncedBody,
    }

    public static void Count(Work work, int times = 1) => s_done[(int)work] += times;

    public static void EndFrame()
    {
        s_done.CopyTo(s_doneLastFrame, 0);
        Array.Clear(s_done);
    }

    public static long Read(string name)
    {
        var solver = PhysicsWorld.Solver;
        return name switch
        {
            "Physics Used Memory" => solver.RawData.TotalBytesAllocated,
            "Active Dynamic Bodies" => CountBodies(MotionType.Dynamic, onlyActive: true),
            "Active Kinematic Bodies" => CountBodies(MotionType.Kinematic, onlyActive: true),
            "Static Colliders" => CountBodies(MotionType.Static, onlyActive: false),
            "Rigidbody" => CountBodies(MotionType.Dynamic, onlyActive: false)
                + CountBodies(MotionType.Kinematic, onlyActive: false),
            "Contacts" => solver.RawData.Contacts.Length,
            "Trigger Overlaps" => Triggers.OverlapCount,
            "Active Constraints" => solver.RawData.ActiveConstraints.Length + solver.RawData.ActiveSmallConstraints.Length,
            "Physics Queries" => LastFrame(Work.Query),
            "Broadphase Adds/Removes" => LastFrame(Work.TreeChange),
            "Narrowphase Touches" => solver.RawData.ActiveContacts.Length,
            "Colliders Synced" => LastFrame(Work.SyncedCollider),
            "Rigidbodies Synced" => LastFrame(Work.SyncedBody),
            _ => -1,
        };
    }

    static long LastFrame(Work work) => s_doneLastFrame[(int)work];

    static long CountBodies(MotionType kind, bool onlyActive)
    {
        long count = 0;
        foreach (var body in PhysicsWorld.Solver.RigidBodies.Elements)
        {
            if (body.MotionType == kind && (body.IsActive || !onlyActive) && body.Tag != null) count++;
        }

        return count;
    }
}
