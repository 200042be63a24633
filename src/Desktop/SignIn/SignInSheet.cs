using Core.Texts;
using Core.UI;
using DorvoBrumo.Social;
using Engine.Assets;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Promises;

namespace Desktop.SignIn;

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
