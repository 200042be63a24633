/*
 * Checks that a colour profile delivered as a message in admin mode is stored in Config, and that
 * a damaged one is logged without an exception.
 */
using Foundation.DeviceMessaging;
using Foundation.Rendering;

namespace Foundation.Tests.Rendering;

public sealed class ColorSpaceTests : RuntimeTest
{
    [Fact]
    public void A_profile_is_kept_for_the_next_start_and_a_damaged_one_harms_nobody()
    {
        ApplicationUtility.IsIOS = true;
        IOSColorSpaceMessageReceiver.Initialize();
        Config.Set(MessagingClientService.AdminModeKey, true);
        MessagingClient.Deliver(new Message("ios_color_space", "AAEC"));
        Assert.Equal("AAEC", Config.Get("ios_color_space", ""));

        MessagingClient.Deliver(new Message("ios_color_space", "no profile"));
        IOSColorSpaceMessageReceiver.Initialize();
        // The two problems cover the damaged delivery and the Initialize after it.
        Assert.Equal(2, TakeProblems().Length);
    }
}
