using Core.Economy;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using Foundation;
using Foundation.WorkScheduling;
using Server;

namespace Driver;

/// <summary>
/// The coins that an account was given and has paid, and the products that it has received. It lies in the account's own save, and
/// so goes wherever that goes.
/// </summary>
static class AccountLedger
{
    /// <summary>They begin with a prefix of the progress.</summary>
    const string OpeningKey = "shop_purchased_ledger_opening", CoinsKey = "shop_purchased_ledger_coins";
    const string ProductsKey = "shop_purchased_ledger_products";

    const string LevelNote = "level of ", PaidNote = "paid on ", UnderWayNote = "under way on ";

    /// <summary>Those that pay coins as soon as they are bought.</summary>
    public static readonly string[] Products = ["coins1", "coins2", "coins3", "bundle1"];

    static int Coins => Variable.GetValue<int>("Int_Coin");

    [Command("account ledger", "before each start: accounts keep a ledger in their save, which \"settle\" checks", BeforeStart = true)]
    static void Keep(Session session)
    {
        session.Started += () => TalvenAnalytics.AddOnBeforeSendEventListener(session, Enter);
        session.Ending += () => NotePurchases(session);
    }

    public static void CheckDevice(Session session)
    {
        var save = PlayerSaveService.Instance;
        if (!Variable.IsInitialized || save.IsResetPending || save.IsSwitchResetPending) return;
        if (!Config.Exists(OpeningKey)) Write(OpeningKey, Coins - Config.Get(CoinsKey, 0));
        int sum = Config.Get(OpeningKey, 0) + Config.Get(CoinsKey, 0);
        if (Coins != sum) throw session.Failure($"the player has {Coins} coins, but the ledger says {sum}");
    }

    /// <summary>Checks the save of each account, and that no level has fallen since the last time.</summary>
    public static void CheckServer(Session session)
    {
        var notes = session.Progress.Notes;
        foreach (var account in Accounts().Where(static account => account.Save != null))
        {
            int coins = account.SavedNumber("Int_Coin"), level = account.SavedNumber("level");
            int sum = account.SavedNumber(OpeningKey) + account.SavedNumber(CoinsKey);
            string player = account.Player.Id!;
            if (account.Save!.Data.ContainsKey(OpeningKey) && coins != sum)
                throw session.Failure($"{player} has {coins} coins on the server, but its ledger says {sum}");
            if (notes.TryGetValue(LevelNote + player, out string? before) && level < int.Parse(before))
                throw session.Failure($"{player} has fallen from level {before} to {level}");
            notes[LevelNote + player] = $"{level}";
        }
    }

    /// <summary>Checks that whatever was paid on any device has reached an account once.</summary>
    public static void CheckPurchases(Session session)
    {
        NotePurchases(session);
        var (paid, underWay) = (All(PaidNote), All(UnderWayNote));
        underWay.AddRange(Accounts().Where(static account => account.Player.Id != BackendService.Instance.PlayerId).SelectMany(Unseen));
        var received = Accounts().SelectMany(static account => Split(ValueOf(account, ProductsKey))
            .Select(entry => (Product: entry.Split('/')[0], Grant: entry.Split('/')[1], account.Player.Id))).ToList();
        foreach (string product in Products)
        {
            int most = paid.Count(id => id == product), got = received.Count(entry => entry.Product == product);
            if (got <= most && got >= most - underWay.Count(id => id == product)) continue;
            var twice = received.Where(entry => entry.Product == product).GroupBy(static entry => entry.Grant)
                .Where(static entries => entries.Count() > 1).SelectMany(static entries => entries);
            throw session.Failure($"{product} was paid {most} times, and received {got} times; twice: {string.Join(' ', twice)}");
        }

        List<string> All(string note) => [.. session.Progress.Notes.Where(each => each.Key.StartsWith(note))
            .SelectMany(static each => Split(each.Value))];
    }

    /// <summary>What this device has paid, and what of that no account may have received yet.</summary>
    static void NotePurchases(Session session)
    {
        var (notes, device, receipts) = (session.Progress.Notes, DeviceCommands.Current(session), StoreCommands.Store.Receipts.All);
        var jobs = Accounts().Select(static account => IAPRecordCreationJob.KeyOf(account.Player.Id)).Append(IAPRecordCreationJob.Key)
            .Where(PersistentJobService.Instance.JobExists).Select(PersistentJobService.Instance.GetJob);
        notes[PaidNote + device] = string.Join(' ', receipts.Select(static receipt => receipt.ProductId));
        notes[UnderWayNote + device] = string.Join(' ', jobs.OfType<IAPRecordCreationJob>()
            .SelectMany(static job => job.Records!).Select(static record => record.ProductId)
            .Concat(IAPService.Instance.ProductsOfAbsentBuyers)
            .Concat(receipts.Where(static receipt => !receipt.IsFinished).Select(static receipt => receipt.ProductId)));
    }

    /// <summary>The account will get these when it is played again.</summary>
    static IEnumerable<string> Unseen(Account account) =>
        IapReplayPlan.ToApply(IapReplayPlan.Parse(ValueOf(account, "iap_applied")), account.Purchases)
            .Select(static record => record.ProductId!);

    static List<Account> Accounts() => ScriptServer.Running.Read(static state => state.Accounts.Values.ToList());

    static string? ValueOf(Account account, string key) => account.Save?.Data.GetValueOrDefault(key) as string;

    static string[] Split(string? text) => (text ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);

    static void Enter(AnalyticsEvent evt)
    {
        if (!Ledger.IsEntry(evt)) return;
        if (Ledger.CoinsIn(evt) is not 0 and var amount) Write(CoinsKey, Config.Get(CoinsKey, 0) + (int)amount);
        if (evt is IncomeAnalyticsEvent && Ledger.Find(evt, "product_id").string_value is { } product)
            Write(ProductsKey, $"{Config.Get(ProductsKey, "")} {product}/{Ledger.Find(evt, "grant_id").string_value}");
    }

    static void Write<T>(string key, T value)
    {
        Config.Set(key, value, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }
}
