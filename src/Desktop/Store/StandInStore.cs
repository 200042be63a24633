using System.Text.Json;
using Core.Shop;
using Core.Texts;
using Core.UI;
using DorvoBrumo.IAP;
using Engine.Content;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Promises;
using Foundation.Promises.Extensions;

namespace Desktop.Store;

/// <summary>A store that takes no money. It sells whatever the game asks for, and keeps receipts as a real one does.</summary>
public sealed class StandInStore(string dataFolder) : IStore
{
    const float LateSeconds = 10;

    readonly Dictionary<string, StoreProduct> m_products = [];
    readonly List<StoreProduct> m_deferred = [];
    IStoreListener m_listener = null!;

    public StoreBehaviour Behaviour { get; set; }

    public bool IsWaitingForPlayer { get; private set; }

    public ReceiptBook Receipts => field ??= new(Path.Combine(dataFolder, "store-receipts.json"));

    public void Initialize(IStoreListener listener, IReadOnlyCollection<ProductDefinition> products) => Later(() =>
    {
        m_listener = listener;
        if (Behaviour == StoreBehaviour.Unavailable)
        {
            listener.OnInitializeFailed(InitializationFailureReason.PurchasingUnavailable, "the store is switched off");
            return;
        }

        Add(products);
        listener.OnInitialized();
        ReportUnfinished(m_products.Values);
    });

    public StoreProduct? Find(string productId) => m_products.GetValueOrDefault(productId);

    public void FetchAdditionalProducts(
        IReadOnlyCollection<ProductDefinition> products, Action onSuccess, Action<string, string> onFailure) =>
        Later(() =>
        {
            Add(products);
            onSuccess();
            ReportUnfinished(products.Select(product => m_products[product.Id]));
        });

    public void InitiatePurchase(StoreProduct product)
    {
        if (Behaviour == StoreBehaviour.Broken) throw new InvalidOperationException("The store is broken.");
        Later(() =>
        {
            if (product.HasReceipt) m_listener.OnPurchaseFailed(product, IAPService.DuplicateTransactionReason);
            else if (Behaviour == StoreBehaviour.Ask) AskAsync(product).Forget();
            else if (Behaviour is StoreBehaviour.Refuse or StoreBehaviour.Unavailable) Fail(product, "PaymentDeclined");
            else if (Behaviour == StoreBehaviour.Defer) Defer(product);
            else Pay(product);
        });
    }

    public void ConfirmPendingPurchase(StoreProduct product)
    {
        Receipts.Finish(product.TransactionId);
        ShowReceipt(product);
    }

    public void RestoreTransactions(Action<bool> onComplete) => Later(() =>
    {
        if (Behaviour == StoreBehaviour.Never) return;
        ReportUnfinished(m_products.Values);
        onComplete(true);
    });

    public void ApproveDeferred()
    {
        foreach (var product in m_deferred) Later(() => Pay(product));
        m_deferred.Clear();
    }

    static void Later(Action answer) => MainThread.Post(answer);

    /// <summary>The form in which the game looks for the token: JSON as text in JSON.</summary>
    static string ReceiptText(string token) =>
        JsonSerializer.Serialize(
            new { Payload = JsonSerializer.Serialize(new { json = JsonSerializer.Serialize(new { purchaseToken = token }) }) });

    void Add(IEnumerable<ProductDefinition> definitions)
    {
        foreach (var (id, type, title, dollars) in definitions.Where(definition => !m_products.ContainsKey(definition.Id)))
        {
            var listing = new ProductMetadata(title, PriceText.Dollars((decimal)dollars), (decimal)dollars, "USD");
            ShowReceipt(m_products[id] = new StoreProduct(id, type) { Metadata = listing });
        }
    }

    /// <summary>A product carries its unfinished purchase, or the one by which it is owned.</summary>
    void ShowReceipt(StoreProduct product)
    {
        product.TransactionId = Receipts.All
            .FirstOrDefault(
                receipt => receipt.ProductId == product.Id && (!receipt.IsFinished || product.Type != ProductType.Consumable))
            ?.TransactionId;
        product.Receipt = product.TransactionId != null ? ReceiptText(product.TransactionId) : null;
    }

    void Fail(StoreProduct product, string reason) => m_listener.OnPurchaseFailed(product, reason);

    void Defer(StoreProduct product)
    {
        m_deferred.Add(product);
        m_listener.OnPurchaseDeferred(product);
    }

    void Pay(StoreProduct product)
    {
        if (!Receipts.TryAdd(product.Id))
        {
            Fail(product, "Unknown");
            return;
        }

        ShowReceipt(product);
        if (Behaviour == StoreBehaviour.Twice) m_listener.ProcessPurchase(product);
        if (Behaviour == StoreBehaviour.Late) ReportLateAsync(product).Forget();
        else if (Behaviour != StoreBehaviour.Never) ReportUnfinished([product]);
    }

    async Promise AskAsync(StoreProduct product)
    {
        IsWaitingForPlayer = true;
        bool isConfirmed = await StoreSheet.AskAsync(product.Metadata!);
        IsWaitingForPlayer = false;
        if (isConfirmed) Pay(product);
        else Fail(product, "UserCancelled");
    }

    async Promise ReportLateAsync(StoreProduct product)
    {
        await Promise.WaitUntil(Time.SinceStart + LateSeconds, static due => Time.SinceStart >= due);
        ReportUnfinished([product]);
    }

    void ReportUnfinished(IEnumerable<StoreProduct> products)
    {
        foreach (var product in products.ToArray())
        {
            // A product that was paid for several times shows its next receipt when one is finished.
            while (IsUnfinished(product) && m_listener.ProcessPurchase(product) == PurchaseProcessingResult.Complete)
                ConfirmPendingPurchase(product);
        }

        bool IsUnfinished(StoreProduct product) =>
            product.HasReceipt
                && Receipts.All.Any(receipt => receipt.TransactionId == product.TransactionId && !receipt.IsFinished);
    }
}

/// <summary>How the <see cref="StandInStore"/> answers a purchase.</summary>
public enum StoreBehaviour
{
    /// <summary>Shows its sheet, and the player decides.</summary>
    Ask,

    /// <summary>Takes the payment without asking.</summary>
    Accept,
    Refuse,

    /// <summary>The payment waits for <see cref="StandInStore.ApproveDeferred"/>.</summary>
    Defer,

    /// <summary>Takes the payment, and says so ten seconds later.</summary>
    Late,

    /// <summary>Takes the payment, and says so twice.</summary>
    Twice,

    /// <summary>Takes the payment, and says so only at the next start.</summary>
    Never,

    /// <summary>Throws when it is asked to sell.</summary>
    Broken,

    /// <summary>Doesn't connect at all.</summary>
    Unavailable,
}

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
            isConfirmed |= !popup.IsClosing;
            popup.Close();
        });
        Canvases.DrawWhenRead(sheet);
        await popup.ShowAsync();
        if (sheet != null) sheet.Destroy();
        return isConfirmed;

        T Part<T>(string name) where T : Component => sheet.Find("Frame/Content/" + name)!.Get<T>()!;
    }
}
