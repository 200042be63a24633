using Engine.Animation;
using Engine.Content;
using Engine.Loop;
using Foundation.Cameras;
using Foundation.Feedbacks;
using Foundation.Tests.Audio;

namespace Toolbox.Tests.Feedbacks;

public sealed class FeedbackTimelineTests : AudioTest
{
    readonly List<(ShakeMode, float)> m_shakes = [];

    public FeedbackTimelineTests() => Feedback.CameraShakeRequested += (mode, strength) => m_shakes.Add((mode, strength));

    [Fact]
    public void A_timeline_plays_feedbacks_at_their_times()
    {
        string contentBefore = App.ContentFolder;
        App.ContentFolder = Folder;
        File.WriteAllText(PathOf("Show.xml"), """
            <Timeline>
              <Tracks>
                <FeedbackTrack>
                  <Clips>
                    <FeedbackPlayableAsset start="0.5" duration="0.1"><Feedback shakeMode="Epic"/></FeedbackPlayableAsset>
                    <FeedbackPlayableAsset start="0.2"><Feedback shakeMode="Tiny"/></FeedbackPlayableAsset>
                    <FeedbackPlayableAsset start="0.2" shakeContinuous="true"/>
                  </Clips>
                </FeedbackTrack>
              </Tracks>
            </Timeline>
            """);
        var timeline = Assets.Load<Timeline>("Show");
        App.ContentFolder = contentBefore;
        var o = new SceneObject("player");
        o.SetActive(false);
        var player = o.Add<TimelinePlayer>();
        player.Timeline = timeline;
        o.SetActive(true);

        RunFrames(11);
        Assert.Empty(m_shakes);
        RunFrames(3);
        Assert.Equal([(ShakeMode.Tiny, 1)], m_shakes);
        Assert.Equal(
            "Continuous shake not implemented in this version of FeedbackPlayableBehaviour.", Assert.Single(TakeProblems()));
        Assert.True(player.IsPlaying);
        RunFrames(30);
        Assert.Equal([(ShakeMode.Tiny, 1), (ShakeMode.Epic, 1)], m_shakes);
        Assert.False(player.IsPlaying);
    }
}
