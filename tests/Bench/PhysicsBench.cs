using System.Diagnostics;
using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Objects;
using Jitter2;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Bench;

/// <summary>What our layer adds to a step of the bare solver, with the same 200 bodies awake.</summary>
static class PhysicsBench
{
    const int Bodies = 200;
    const int Steps = 200;
    const int Rounds = 7;
    const float Step = 1 / 60f;

    public static void Run()
    {
        using var bare = BuildBare();
        BuildOurs();
        for (int i = 0; i < Steps; i++) StepBoth(bare);

        // The two alternate, so that other load on the machine affects both; the median ratio is reported.
        var ratios = new double[Rounds];
        double bareTime = 0, ourTime = 0;
        for (int round = 0; round < Rounds; round++)
        {
            double bareRound = Measure(() => bare.Step(Step, multiThread: false));
            double ourRound = Measure(RunPhysicsStep);
            (bareTime, ourTime) = (bareTime + bareRound / Rounds, ourTime + ourRound / Rounds);
            ratios[round] = ourRound / bareRound;
        }

        Array.Sort(ratios);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Steps; i++) RunPhysicsStep();
        long allocated = (GC.GetAllocatedBytesForCurrentThread() - before) / Steps;
        Console.WriteLine($"awake: {Physics.Counter("Active Dynamic Bodies")} of {Bodies}");
        Console.WriteLine($"bare_ms: {bareTime:F3}");
        Console.WriteLine($"ours_ms: {ourTime:F3}");
        Console.WriteLine($"ratio: {ratios[Rounds / 2]:F2}");
        Console.WriteLine($"bytes_per_step: {allocated}");
    }

    static void StepBoth(World bare)
    {
        bare.Step(Step, multiThread: false);
        RunPhysicsStep();
    }

    static void RunPhysicsStep() => FrameLoop.RunFrame(Step);

    static double Measure(Action step)
    {
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Steps; i++) step();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / Steps;
    }

    /// <summary>Columns of five.</summary>
    static Vector3 PlaceOf(int body)
    {
        int column = body / 5;
        return new Vector3(column % 8 * 2, 0.5f + body % 5, column / 8 * 2);
    }

    static World BuildBare()
    {
        var world = new World { SubstepCount = 4, SolverIterations = (8, 4), AllowDeactivation = false };
        var floor = world.CreateRigidBody();
        floor.AddShape(new BoxShape(100, 1, 100));
        floor.Position = new JVector(0, -0.5f, 0);
        floor.MotionType = MotionType.Static;
        for (int i = 0; i < Bodies; i++)
        {
            var body = world.CreateRigidBody();
            body.AddShape(new BoxShape(1.01f));
            body.Position = PlaceOf(i);
            body.Friction = 0.6f;
        }

        return world;
    }

    static void BuildOurs()
    {
        Time.PhysicsStep = Step;
        Physics.SleepThreshold = 0;
        new SceneObject("floor") { LocalPosition = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(100, 1, 100);
        var stage = new SceneObject("stage");
        for (int i = 0; i < Bodies; i++)
        {
            var toy = new SceneObject("toy", stage) { LocalPosition = PlaceOf(i) };
            toy.Add<BoxCollider>();
            toy.Add<Rigidbody>();
        }
    }
}
