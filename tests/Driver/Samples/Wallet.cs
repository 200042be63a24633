using System.Globalization;
using Core.Economy;
using Core.Lives;
using Core.Shop.Data;
using Core.Texts;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation;

namespace Driver.Samples;

/// <summary>For the sample scene of the wallet: shows what the player owns, and gives, sells and takes.</summary>
public sealed class Wallet : Component
{
    const int Gift = 100;
    const int BallPrice = 300;

    [Authored] Text m_coins = null!;
    [Authored] Text m_lives = null!;
    [Authored] Text m_regeneration = null!;
    [Authored] Text m_balls = null!;
    [Authored] Toggle m_sounds = null!;
    [Authored] Text m_soundsLabel = null!;
    [Authored] BoolVariable m_soundsEnabled = null!;
    [Authored] CoinFlight m_coinFlight = null!;

    /// <summary>Coins that the player owns but doesn't see in the counter yet.</summary>
    int m_flying;

    long m_shownSeconds = -1;

    static EconomyService Economy => EconomyService.Instance;

    static LifeService Lives => LifeService.Instance;

    public override void OnCreate() => m_sounds.Changed.Add(isOn =>
    {
        m_soundsEnabled.Value = isOn;
        Show();
    });

    public override void OnEnable()
    {
        Economy.Changed += OnEconomyChanged;
        Lives.LivesChanged += Show;
        m_sounds.SetWithoutNotify(m_soundsEnabled.Value);
        Show();
    }

    public override void OnDisable()
    {
        Economy.Changed -= OnEconomyChanged;
        Lives.LivesChanged -= Show;
    }

    public override void OnUpdate()
    {
        // A text that stays the same costs nothing, but making it does.
        long seconds = (Lives.RegenRemainingMs + 999) / 1000;
        if (seconds == m_shownSeconds) return;
        m_shownSeconds = seconds;
        m_regeneration.Value = seconds == 0
            ? "Full"
            : TimeSpan.FromSeconds(seconds).ToString(@"mm\:ss", CultureInfo.InvariantCulture);
    }

    void OnEconomyChanged(GameResourceType type) => Show();

    void Show()
    {
        m_coins.Value = NumberFormat.Grouped(Economy.GetBalance(GameResourceType.Coin) - m_flying);
        m_balls.Value = NumberFormat.Grouped(Economy.GetBalance(GameResourceType.BigBall));
        m_lives.Value = NumberFormat.Grouped(Lives.Lives);
        m_soundsLabel.Value = m_soundsEnabled.Value ? "Sounds" : "Muted";
    }

    [Callable]
    public void TakeGift()
    {
        m_flying += Gift;
        Economy.Grant(GameResourceType.Coin, Gift, Because("gift"));
        m_coinFlight.Fly(() =>
        {
            m_flying -= Gift / CoinFlight.Coins;
            Show();
        });
    }

    [Callable]
    public void BuyBall() =>
        Economy.TryPurchase(GameResourceType.Coin, BallPrice, [new(GameResourceType.BigBall, 1)], Because("shop"), out _);

    [Callable]
    public void GiveUp()
    {
        Lives.BeginLevel();
        Lives.OnLevelFailed();
    }

    static EconomyTransaction Because(string source) => EconomyTransaction.For(source, PaymentMethod.Free);
}
