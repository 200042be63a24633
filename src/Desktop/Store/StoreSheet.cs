/*
 * Shows the purchase dialog for one product and turns the player's answer into a bool. AskAsync
 * clones the template, fills in its texts, waits until the popup has been shown and closed, and
 * then destroys the clone.
 */
using Core.Texts;
using Core.UI;
using DorvoBrumo.IAP;
using Engine.Assets;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Promises;

namespace Desktop.Store;

/// <summary>The store's purchase dialog, above all screens of the game.</summary>
static class StoreSheet
{
    const string Template = "features/store/StoreSheet";

    /// <summary>Whether the player has confirmed, once the sheet is gone.</summary>
    public static async Promise<bool> AskAsync(ProductMetadata listing)
    {
        var sheet = Assets.Load<SceneObject>(Template).Clone();
        var popup = sheet.Get<Popup>()!;
        bool isConfirmed = false;
        Part<Text>("Ticket/Product").Value = Loc.GetOrRaw(listing.Title is { Length: > 0 } title ? title : "store.item")!;
        Part<Text>("Ticket/Tag/Price").Value = listing.PriceString;
        Part<Button>("ConfirmPurchase").Clicked.Add(() =>
        {
            // Must be read before Close: a click while the popup is already closing confirms
            // nothing, and the |= keeps an earlier confirmation when the button is clicked twice.
            isConfirmed |= !popup.IsClosing;
            popup.Close();
        });
        await popup.ShowAsync();
        if (sheet != null) sheet.Destroy();
        return isConfirmed;

        T Part<T>(string name) where T : Component => sheet.Find("Frame/Content/" + name)!.Get<T>()!;
    }
}
