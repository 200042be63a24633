/*
 * Checks which frame rate AdaptiveFPSService chooses from the open requests, the refresh rate of
 * the display, power saving and touches. The constructor creates the service by hand on a display
 * of 144 Hz, and the tests then add and dispose requests. The FrameRate property makes the service
 * decide anew before it reads the result from the static engine settings.
 */
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.Objects;
using Foundation.Rendering;
using Foundation.Tests.Promises;

namespace Foundation.Tests.Rendering;

public sealed class AdaptiveFPSServiceTests : PromiseTest
{
    readonly AdaptiveFPSService m_service;

    public AdaptiveFPSServiceTests()
    {
        m_service = DataAsset.Create<AdaptiveFPSService>();
        m_service.PrepareSingletonInstance();
        Screen.RefreshRate = 144;
        m_service.OnCreate();
    }

    /// <summary>
    /// The effective rate is the target divided by the draw interval, since the service may draw
    /// only every n-th frame.
    /// </summary>
    int FrameRate
    {
        get
        {
            m_service.OnLateUpdate();
            return Time.TargetFrameRate / GameWindow.DrawInterval;
        }
    }

    public override void Dispose()
    {
        // Refresh rate and draw interval are static, so they are put back for the tests that
        // follow.
        m_service.DestroyNow();
        (Screen.RefreshRate, GameWindow.DrawInterval) = (60, 1);
        base.Dispose();
    }

    [Fact]
    public void The_highest_wish_counts_until_it_is_taken_back()
    {
        Assert.Equal(60, FrameRate);
        using (m_service.AddFPSRequester(this, FPSMode.Low))
        {
            Assert.Equal(15, FrameRate);
            using (m_service.AddFPSRequester(this, FPSMode.UltraHigh))
            {
                using (m_service.AddFPSRequester(this, FPSMode.High)) Assert.Equal(120, FrameRate);
                Assert.Equal(120, FrameRate);
            }

            Assert.Equal(15, FrameRate);
        }

        Assert.Equal(60, FrameRate);
    }

    [Fact]
    public void Another_display_is_noticed_within_two_seconds()
    {
        using var request = m_service.AddFPSRequester(this, FPSMode.UltraHigh);
        Assert.Equal(120, FrameRate);
        Screen.RefreshRate = 60;
        // 130 frames are a little over two seconds, enough for the service to look at the display
        // again.
        RunFrames(130);
        Assert.Equal(60, FrameRate);
    }

    /// <summary>
    /// At 120 Hz the highest mode gets 90, and 60 when power is saved; at 90 Hz saving power halves
    /// both modes to 45.
    /// </summary>
    [Theory]
    [InlineData(60, false, 60, 60)]
    [InlineData(90, false, 90, 90)]
    [InlineData(90, true, 45, 45)]
    [InlineData(120, false, 60, 90)]
    [InlineData(120, true, 60, 60)]
    public void A_phone_spares_its_battery(float refreshRate, bool savesPower, int high, int ultraHigh)
    {
        NativePlugins.Power = new Battery(savesPower);
        Screen.RefreshRate = refreshRate;
        RunFrames(130);
        m_service.OnLateUpdate();
        Assert.Equal(
            (high, ultraHigh), (m_service.GetStateForMode(FPSMode.High).FPS, m_service.GetStateForMode(FPSMode.UltraHigh).FPS));
    }

    [Fact]
    public void A_touch_keeps_the_picture_smooth_for_a_second()
    {
        using var low = m_service.AddFPSRequester(this, FPSMode.Low);
        PlayerInput.Connect();
        PlayerInput.Report(new InputEvent(InputKind.TouchBegan));
        RunFrames(1);
        Assert.Equal(60, FrameRate);
        PlayerInput.Report(new InputEvent(InputKind.TouchEnded));
        // 50 frames after the touch ended less than a second has passed, after 70 more than one,
        // and the low request counts again.
        RunFrames(50);
        Assert.Equal(60, FrameRate);
        RunFrames(20);
        Assert.Equal(15, FrameRate);
    }

    [Fact]
    public void A_request_ends_once()
    {
        var request = m_service.AddFPSRequester(this, FPSMode.High);
        m_service.RemoveFPSRequester(request);
        Assert.False(request.IsValid);
        request.Dispose();
        m_service.RemoveFPSRequester(request);
        // TakeProblem expects exactly one entry, so disposing the removed handle must stay silent
        // while removing it again is logged.
        Assert.EndsWith("Invalid FPSRequestHandle", TakeProblem(), StringComparison.Ordinal);
    }

    sealed record Battery(bool IsPowerSaveMode) : IPowerPlugin;
}
