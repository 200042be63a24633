using System.Text.Json;
using Foundation;

namespace Desktop.Store;

/// <summary>
/// All that has been paid in the <see cref="StandInStore"/>, in a file of its own. A change is on disk when its call returns.
/// </summary>
public sealed class ReceiptBook
{
    readonly string m_path;
    readonly List<Receipt> m_receipts = [];

    public ReceiptBook(string path)
    {
        m_path = path;
        try
        {
            if (File.Exists(path)) m_receipts = JsonSerializer.Deserialize<List<Receipt>>(File.ReadAllText(path)) ?? [];
        }
        catch (Exception e) when (e is JsonException or IOException)
        {
            Log.Warning($"[Store] {path} can't be read, so the store starts without receipts: {e.Message}");
        }
    }

    public IReadOnlyList<Receipt> All => m_receipts;

    /// <summary>False if the receipt couldn't be written; then nothing has been paid.</summary>
    public bool TryAdd(string productId)
    {
        m_receipts.Add(new Receipt(productId, "TB." + Guid.NewGuid().ToString("N"), IsFinished: false));
        if (TrySave()) return true;
        m_receipts.RemoveAt(m_receipts.Count - 1);
        return false;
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
            File.WriteAllText(m_path + ".new", JsonSerializer.Serialize(m_receipts));
            File.Move(m_path + ".new", m_path, overwrite: true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Store] {m_path} can't be written: {e.Message}");
            return false;
        }
    }

    /// <param name="IsFinished">The game has confirmed that it has delivered.</param>
    public sealed record Receipt(string ProductId, string TransactionId, bool IsFinished);
}
