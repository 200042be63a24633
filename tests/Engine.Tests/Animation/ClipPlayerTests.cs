/*
 * Plays one-second walks on a ClipPlayer and reads the owner's x position to see which moment is
 * shown. The constructor writes both clips before staging the player that names them, with
 * automatic playing off, so a test decides when playing starts. The first frame after Play shows
 * the start, so n frames of 0.25 move the clip by n - 1 quarters.
 */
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
        Assert.Null(m_player.Find("Jump"));
        m_player.Play();
        RunFrames(1, 0.25);
        Assert.Equal(0, X);
        RunFrames(1, 0.25);
        Assert.Equal(0.25f, X);
        RunFrames(4, 0.25);
        Assert.Equal((1, false), (X, m_player.IsPlaying));

        m_player.Speed = -1;
        // At speed -1 Back starts from its end, x 11. The second frame shows 10.75, and four more
        // reach 10, where playing stops.
        m_player.Play(m_player.Find("Back")!);
        RunFrames(2, 0.25);
        Assert.Equal(10.75f, X);
        RunFrames(4, 0.25);
        Assert.Equal((10, false), (X, m_player.IsPlaying));
    }

    [Theory]
    [InlineData(1, 0.25f)]
    [InlineData(-1, 0.75f)]
    public void A_clip_that_is_playing_begins_anew(float speed, float x)
    {
        m_player.Speed = speed;
        m_player.Play();
        RunFrames(3, 0.25);
        m_player.Play();
        RunFrames(2, 0.25);
        Assert.Equal(x, X);
    }

    [Fact]
    public void A_moment_of_a_clip_can_be_shown_at_once_without_playing()
    {
        m_player.Show(m_player.Find("Back")!, 0.5f);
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
        // Three frames show 0, 0.25 and 0.5; switching off and on must then give 0 again, not
        // 0.75.
        RunFrames(3, 0.25);
        Assert.Equal(0.5f, X);
        m_player.Owner.SetActive(false);
        m_player.Owner.SetActive(true);
        RunFrames(1, 0.25);
        Assert.Equal(0, X);
    }
}
