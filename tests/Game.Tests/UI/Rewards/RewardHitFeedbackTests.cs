using Core.UI;

namespace Game.Tests.UI;

public sealed class RewardHitFeedbackTests : GameTest
{
    [Fact]
    public void Hits_in_a_row_swell_the_place_no_further_and_leave_it_as_it_was()
    {
        var place = new SceneObject("Counter") { LocalScale = new(2) };
        var feedback = place.Add<RewardHitFeedback>();
        float largest = 0;
        for (int i = 0; i < 60; i++)
        {
            if (i < 24 && i % 3 == 0) feedback.PlayHit();
            RunFrames(1);
            largest = MathF.Max(largest, place.LocalScale.X);
        }

        Assert.InRange(largest, 2.1f, 2.3001f);
        Assert.Equal(2, place.LocalScale.X, 1e-3f);
    }
}
