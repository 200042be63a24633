namespace DorvoBrumo.Ads;

/// <summary>The player's consent to what ad networks may know.</summary>
public sealed partial class AppLovinMaxService
{
    /// <summary>Only an ad network that asks for consent has options to change.</summary>
    public bool PrivacyOptionsAvailable => false;

    public void ShowPrivacyOptions(Action? onClosed) => onClosed?.Invoke();
}
