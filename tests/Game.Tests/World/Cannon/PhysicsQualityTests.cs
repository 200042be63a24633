using Core.Gameplay;
using Engine.Dynamics;
using Engine.Loop;

namespace Game.Tests.World.Cannon;

public sealed class PhysicsQualityTests : GameTest
{
    const string Switch = "dynamic_physics_quality_enabled_v2_android";

    readonly PhysicsPerformanceManager m_manager;
    readonly float m_baseStep;

    public PhysicsQualityTests()
    {
        m_baseStep = Time.PhysicsStep;
        m_manager = new SceneObject("Physics").Add<PhysicsPerformanceManager>();
    }

    [Fact]
    public void A_level_starts_with_double_then_full_precision()
    {
        RunFrames(50, 0.02);
        Assert.Equal((60, 12), (Physics.SolverIterations, Physics.VelocitySolverIterations));
        RunFrames(50, 0.02);
        Assert.Equal((30, 6), (Physics.SolverIterations, Physics.VelocitySolverIterations));
        Assert.False(m_manager.IsDegraded);
    }

    [Fact]
    public void Slow_frames_cost_precision_and_fast_ones_bring_it_back()
    {
        EndGrace();
        RunFrames(40, 0.02);
        Assert.Equal((0f, 0.02f, 12, 3),
            (m_manager.QualityNormalized, Time.PhysicsStep, Physics.SolverIterations, Physics.VelocitySolverIterations));
        RunFrames(50, 0.016);
        Assert.Equal(0, m_manager.QualityNormalized);
        RunFrames(150, 0.016);
        Assert.Equal((1f, m_baseStep, 30), (m_manager.QualityNormalized, Time.PhysicsStep, Physics.SolverIterations));
    }

    [Fact]
    public void One_hitch_or_a_pause_changes_nothing()
    {
        EndGrace();
        RunFrames(1, 1);
        RunFrames(1, 0.016);
        Time.Scale = 0;
        RunFrames(40, 0.1);
        Time.Scale = 1;
        Assert.False(m_manager.IsDegraded);
    }

    [Fact]
    public void The_server_can_switch_it_off_for_good()
    {
        EndGrace();
        RunFrames(40, 0.02);
        Config.Set(Switch, false);
        RunFrames(40, 0.02);
        Assert.Equal((1f, m_baseStep, 30), (m_manager.QualityNormalized, Time.PhysicsStep, Physics.SolverIterations));
        Config.Set(Switch, true);
        m_manager.Enabled = true;
        Assert.False(m_manager.Enabled);
    }

    [Theory]
    [InlineData(120, 60)]  // the menu after a win goes on at 60
    [InlineData(30, 30)]
    public void A_level_leaves_whole_frames_to_what_follows(int target, float following)
    {
        (Time.PhysicsStep, Time.TargetFrameRate) = (1 / 72f, target);
        new SceneObject("Physics").Add<PhysicsPerformanceManager>().Enabled = false;
        Assert.True(Time.MaxDelta > 1 / following);
    }

    void EndGrace() => RunFrames(125, 0.016);
}
