using Engine.Animation;

namespace Engine.Tests.Animation;

public sealed class ClipPlayerTests : AnimationTest
{
    readonly ClipPlayer m_player;

    public ClipPlayerTests()
    {
        WriteWalk("Turn", 0);
        WriteWalk("Back", 10);
        m_player = Stage<ClipPlayer>("clip='Turn' clips='Turn, Back' playsAutomatically='false'");
    }

    float X => m_player.Owner.LocalPosition.X;

    [Fact]
    public void A_clip_plays_forward_and_backward_and_keeps_its_last_pose()
    {
        Assert.False(m_player.Play("Jump"));
        Assert.True(m_player.Play("Turn"));
        RunFrames(1, 0.25);
        Assert.Equal(0, X);
        RunFrames(1, 0.25);
        Assert.Equal(0.25f, X);
        RunFrames(4, 0.25);
        Assert.Equal((1, false, 0), (X, m_player.IsPlaying, m_player["Turn"]!.Time));

        var turn = m_player["Turn"]!;
        turn.Speed = -1;
        m_player.Play("Turn");
        turn.Time = turn.Length;
        RunFrames(2, 0.25);
        Assert.Equal(0.75f, X);
        RunFrames(4, 0.25);
        Assert.Equal((0, false), (X, m_player.IsPlaying));
    }

    [Theory]
    [InlineData(1, 0.25f)]
    [InlineData(-1, 0.75f)]
    public void A_clip_that_is_playing_begins_anew(float speed, float x)
    {
        m_player["Turn"]!.Speed = speed;
        m_player.Play("Turn");
        RunFrames(3, 0.25);
        m_player.Play("Turn");
        RunFrames(2, 0.25);
        Assert.Equal(x, X);
    }

    [Fact]
    public void A_moment_of_a_clip_can_be_shown_at_once_without_playing()
    {
        m_player.Play("Turn");
        m_player.Stop();
        var back = m_player["Back"]!;
        (back.Enabled, back.Weight, back.NormalizedTime) = (true, 1, 0.5f);
        m_player.Sample();
        back.Enabled = false;
        Assert.Equal(10.5f, X);

        // A member that no clip is animating can be changed by other code.
        m_player.Owner.LocalPosition = new(3, 0, 0);
        RunFrames(2);
        Assert.Equal(3, X);
    }

    [Fact]
    public void Switching_the_object_off_and_on_starts_over()
    {
        m_player.PlaysAutomatically = true;
        m_player.Owner.SetActive(false);
        m_player.Owner.SetActive(true);
        RunFrames(3, 0.25);
        Assert.Equal(0.5f, X);
        m_player.Owner.SetActive(false);
        m_player.Owner.SetActive(true);
        RunFrames(1, 0.25);
        Assert.Equal(0, X);
    }
}
