using Core.UI;

namespace Core;

/// <summary>The popups of signing in and out.</summary>
public sealed partial class UIController
{
    public ScreenSlot SaveProgressUI { get; } = new("features/account/SaveProgress");

    public ScreenSlot ConfirmSwitchUI { get; } = new("features/account/ConfirmSwitch");

    public ScreenSlot DeleteAccountUI { get; } = new("features/account/DeleteAccount");

    public ScreenSlot SignOutUI { get; } = new("features/account/SignOut");

    public ScreenSlot AccountUpdateUI { get; } = new("features/account/AccountUpdate");

    public ScreenSlot RestartUI { get; } = new("features/account/Restart");

    public ScreenSlot SignInResultUI { get; } = new("features/account/SignInResult");

    /// <summary>For services, which also run without a hub; returns null then.</summary>
    public static ScreenSlot? FindSlot(Func<UIController, ScreenSlot> pick) => Instance != null ? pick(Instance) : null;

    /// <summary>The screen comes back behind the result of a sign-in.</summary>
    public void ShowSaveProgressUI(bool show)
    {
        if (SaveProgressUI.Show(show) && SignInResultUI.IsShown)
            SignInResultUI.Existing!.SiblingIndex = LayerRoot(ScreenLayer.Popups).ChildCount - 1;
    }
}
