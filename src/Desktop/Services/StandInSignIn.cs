using Core.Texts;
using Core.UI;
using DorvoBrumo.Social;
using Engine.Content;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation;
using Foundation.Promises;

namespace Desktop.Services;

/// <summary>
/// Stands in for the SDKs of Google and Facebook: the player picks one of a few made-up people, whose name is the token. That
/// proves nothing, so it is offered only with a server on this machine.
/// </summary>
public sealed class StandInSignIn : IGoogleSignIn, IFacebook
{
    bool IFacebook.IsLoggedIn => false;

    public static void OfferFor(string? server)
    {
        if (!Uri.TryCreate(server, UriKind.Absolute, out var address) || !address.IsLoopback) return;
        var kit = new StandInSignIn();
        (OutsideServices.Google, OutsideServices.Facebook) = (kit, kit);
        Config.Set(GoogleCredentialProvider.WebClientIdKey, "stand-in", ConfigFlags.DontSave);
    }

    async Task<string?> IGoogleSignIn.SignIn() =>
        await SignInSheet.AskAsync(SocialCredentialType.Google) ?? throw new GoogleSignInException(GoogleSignInException.Canceled);

    async Task<FacebookAnswer> IFacebook.LogIn(IReadOnlyList<string> permissions, bool isLimited, string hashedNonce) =>
        await SignInSheet.AskAsync(SocialCredentialType.Facebook) is { } person
            ? new FacebookAnswer(AccessToken: person, UserId: person)
            : new FacebookAnswer(IsCancelled: true);

    void IGoogleSignIn.Configure(string webClientId) { }

    void IGoogleSignIn.SignOut() { }

    string? IGoogleSignIn.GetLastError() => null;

    Task IFacebook.Start(Action<bool> onGameShown) => Task.CompletedTask;

    void IFacebook.ActivateApp() { }

    void IFacebook.SetTracking(bool isPermitted) { }

    Task IFacebook.RefreshAccessToken() => Task.CompletedTask;

    void IFacebook.LogOut() { }
}

/// <summary>The stand-in's sign-in dialog, above all screens of the game.</summary>
static class SignInSheet
{
    const string Template = "features/account/SignInSheet";

    /// <summary>The name of the chosen row, once the sheet is gone; null if it was closed.</summary>
    public static async Promise<string?> AskAsync(SocialCredentialType type)
    {
        var sheet = Assets.Load<SceneObject>(Template).Clone();
        var popup = sheet.Get<Popup>()!;
        string? chosen = null;
        sheet.FindBelow("Note")!.Get<Text>()!.Value =
            Loc.Get("account.stand_in.note", ("provider", SocialLoginService.ProviderDisplayName(type)));
        foreach (var person in sheet.FindBelow("People")!.GetAllBelow<Button>(includeInactive: true))
        {
            person.Clicked.Add(() =>
            {
                if (!popup.IsClosing) chosen = person.Owner.Name;
                popup.Close();
            });
        }

        await popup.ShowAsync();
        if (sheet != null) sheet.Destroy();
        return chosen;
    }
}
