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
using Receipt = Desktop.Store.ReceiptBook.Receipt;

namespace Desktop.Store;

/// <summary>A store that takes no money. It sells whatever the game asks for, and keeps receipts as a real one does.</summary>
public sealed class StandInStore(string dataFolder) : IStore
{
    const float LateSeconds = 10;
    const string DeclinedReason = "PaymentDeclined";

    readonly Dictionary<string, StoreProduct> m_products = [];
    IStoreListener m_listener = null!;

    public StoreBehaviour Behaviour { get; set; }

    public bool IsWaitingForPlayer { get; private set; }

    public ReceiptBook Receipts => field ??= new(Path.Combine(dataFolder, "store-receipts.json"));

    public void Initialize(IStoreListener listener, IReadOnlyCollection<ProductDefinition> products) => Later(() =>
    {
        m_listener = listener;
        Add(products);
        listener.OnInitialized();
        ReportUnfinished(static _ => true);
    });

    public StoreProduct? Find(string productId) => m_products.GetValueOrDefault(productId);

    public void FetchAdditionalProducts(
        IReadOnlyCollection<ProductDefinition> products, Action onSuccess, Action<string, string> onFailure) =>
        Later(() =>
        {
            Add(products);
            onSuccess();
            ReportUnfinished(id => products.Any(product => product.Id == id));
        });

    public void InitiatePurchase(StoreProduct product, string purchaseId, string buyer)
    {
        if (Behaviour == StoreBehaviour.Broken) throw new InvalidOperationException("The store is broken.");
        var request = new Receipt(product.Id, PurchaseId: purchaseId, Buyer: buyer);
        Later(() =>
        {
            if (product.HasReceipt || IsBeingBoughtForGood(product)) Refuse(request, IAPService.DuplicateTransactionReason);
            else if (Behaviour == StoreBehaviour.Ask) AskAsync(product, request).Forget();
            else if (Behaviour == StoreBehaviour.Refuse) Refuse(request, DeclinedReason);
            else if (Behaviour == StoreBehaviour.Defer) Defer(request);
            else Pay(request);
        });
    }

    public void ConfirmPendingPurchase(StoreProduct product)
    {
        Receipts.Finish(product.TransactionId);
        ShowReceipt(product.Id);
    }

    public void RestoreTransactions(Action<bool> onComplete) => Later(() =>
    {
        if (Behaviour == StoreBehaviour.Never) return;
        ReportUnfinished(static _ => true);
        onComplete(true);
    });

    public void ApproveDeferred()
    {
        foreach (var request in Receipts.Waiting.ToArray())
        {
            Later(() =>
            {
                if (Receipts.Waiting.Contains(request)) Pay(request);
            });
        }
    }

    public void DeclineDeferred()
    {
        foreach (var request in Receipts.Waiting.Where(request => m_products.ContainsKey(request.ProductId)).ToArray())
        {
            Receipts.Decline(request);
            Later(() => Refuse(request, DeclinedReason));
        }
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
            m_products[id] = new StoreProduct(id, type) { Metadata = listing };
            ShowReceipt(id);
        }
    }

    void ShowReceipt(string productId)
    {
        if (Find(productId) is not { } listed) return;
        var shown = Receipts.All.FirstOrDefault(
            receipt => receipt.ProductId == productId && (!receipt.IsFinished || listed.Type != ProductType.Consumable));
        Fill(listed, shown ?? new Receipt(productId));
    }

    /// <summary>A second payment for it would buy nothing.</summary>
    bool IsBeingBoughtForGood(StoreProduct product) =>
        product.Type != ProductType.Consumable && Receipts.Waiting.Any(request => request.ProductId == product.Id);

    StoreProduct Report(Receipt receipt)
    {
        var listed = m_products[receipt.ProductId];
        return Fill(new StoreProduct(listed.Id, listed.Type) { Metadata = listed.Metadata }, receipt);
    }

    static StoreProduct Fill(StoreProduct product, Receipt receipt)
    {
        bool isPaid = receipt.TransactionId.Length > 0;
        (product.PurchaseId, product.Buyer) = (receipt.PurchaseId, receipt.Buyer);
        product.TransactionId = isPaid ? receipt.TransactionId : null;
        product.Receipt = isPaid ? ReceiptText(receipt.TransactionId) : null;
        return product;
    }

    void Refuse(Receipt request, string reason) => m_listener.OnPurchaseFailed(Report(request), reason);

    void Defer(Receipt request)
    {
        Receipts.AddWaiting(request);
        m_listener.OnPurchaseDeferred(Report(request));
    }

    void Pay(Receipt request)
    {
        if (Receipts.Pay(request) is not { } paid)
        {
            Refuse(request, "Unknown");
            return;
        }

        ShowReceipt(paid.ProductId);
        if (Behaviour == StoreBehaviour.Twice) m_listener.ProcessPurchase(Report(paid));
        if (Behaviour == StoreBehaviour.Late) ReportLateAsync(paid.ProductId).Forget();
        else if (Behaviour != StoreBehaviour.Never) ReportUnfinished(id => id == paid.ProductId);
    }

    async Promise AskAsync(StoreProduct product, Receipt request)
    {
        IsWaitingForPlayer = true;
        bool isConfirmed = await StoreSheet.AskAsync(product.Metadata!);
        IsWaitingForPlayer = false;
        if (isConfirmed) Pay(request);
        else Refuse(request, "UserCancelled");
    }

    async Promise ReportLateAsync(string productId)
    {
        await Promise.WaitUntil(Time.SinceStart + LateSeconds, static due => Time.SinceStart >= due);
        ReportUnfinished(id => id == productId);
    }

    void ReportUnfinished(Func<string, bool> isMeant)
    {
        foreach (string transaction in Unfinished().Select(static receipt => receipt.TransactionId).ToArray())
        {
            // What one of them brings about may finish another.
            if (Unfinished().FirstOrDefault(receipt => receipt.TransactionId == transaction) is not { } paid) continue;
            var purchase = Report(paid);
            if (m_listener.ProcessPurchase(purchase) == PurchaseProcessingResult.Complete) ConfirmPendingPurchase(purchase);
        }

        IEnumerable<Receipt> Unfinished() => Receipts.All.Where(
            receipt => !receipt.IsFinished && m_products.ContainsKey(receipt.ProductId) && isMeant(receipt.ProductId));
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

    /// <summary>The payment waits for <see cref="StandInStore.ApproveDeferred"/>, also after another start.</summary>
    Defer,

    /// <summary>Takes the payment, and says so ten seconds later.</summary>
    Late,

    /// <summary>Takes the payment, and says so twice.</summary>
    Twice,

    /// <summary>Takes the payment, and says so only at the next start.</summary>
    Never,

    /// <summary>Throws when it is asked to sell.</summary>
    Broken,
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
