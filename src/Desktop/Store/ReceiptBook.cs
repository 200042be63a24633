using System.Text.Json;
using Engine.Device;
using Foundation;

namespace Desktop.Store;

/// <summary>
/// All that has been paid in the <see cref="StandInStore"/>, or waits for approval, in a file of its own. A change is on disk when
/// its call returns.
/// </summary>
public sealed class ReceiptBook
{
    readonly string m_path;
    readonly List<Receipt> m_receipts = [], m_waiting = [];

    public ReceiptBook(string path)
    {
        m_path = path;
        try
        {
            if (!File.Exists(path)) return;
            foreach (var receipt in JsonSerializer.Deserialize<List<Receipt>>(SafeFile.Read(path)) ?? [])
                (receipt.TransactionId.Length > 0 ? m_receipts : m_waiting).Add(receipt);
        }
        catch (Exception e) when (e is JsonException or IOException)
        {
            Log.Warning($"[Store] {path} can't be read, so the store starts without receipts: {e.Message}");
        }
    }

    public IReadOnlyList<Receipt> All => m_receipts;

    /// <summary>Without a transaction, since nothing has been paid for them yet.</summary>
    public IReadOnlyList<Receipt> Waiting => m_waiting;

    public void AddWaiting(Receipt request)
    {
        m_waiting.Add(request);
        TrySave();
    }

    public void Decline(Receipt request)
    {
        m_waiting.Remove(request);
        TrySave();
    }

    /// <summary>Null if the receipt couldn't be written; then nothing has been paid.</summary>
    public Receipt? Pay(Receipt request)
    {
        var paid = request with { TransactionId = "TB." + Guid.NewGuid().ToString("N") };
        bool hasWaited = m_waiting.Remove(request);
        m_receipts.Add(paid);
        if (TrySave()) return paid;
        m_receipts.Remove(paid);
        if (hasWaited) m_waiting.Add(request);
        return null;
    }

    public void Finish(string? transactionId)
    {
        int index = m_receipts.FindIndex(receipt => receipt.TransactionId == transactionId && !receipt.IsFinished);
        if (index < 0) return;
        m_receipts[index] = m_receipts[index] with { IsFinished = true };
        TrySave();
    }

    bool TrySave()
    {
        try
        {
            SafeFile.Replace(m_path, JsonSerializer.SerializeToUtf8Bytes(m_receipts.Concat(m_waiting)));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Store] {m_path} can't be written: {e.Message}");
            return false;
        }
    }

    /// <param name="IsFinished">The game has confirmed that it has delivered.</param>
    /// <param name="PurchaseId">As the game has named it, if it has asked for the purchase.</param>
    public sealed record Receipt(
        string ProductId, string TransactionId = "", bool IsFinished = false, string? PurchaseId = null, string Buyer = "");
}
