using Core.Economy;
using Core.Shop.Data;
using Engine.Loop;

namespace Core.Lives;

/// <summary>For the debug panel.</summary>
public sealed partial class LifeService
{
    const string AdminSource = "admin_panel";

    static EconomyTransaction AdminTransaction => EconomyTransaction.For(AdminSource, PaymentMethod.Admin).WithGameGuid(null);

    public void DebugAddLives(int amount) => Change(GameResourceType.Life, amount, AdminTransaction);

    public void DebugRefillToMax() => DebugAddLives(Math.Max(MaxLives - Lives, 0));

    public void DebugRemoveLife() => Change(GameResourceType.Life, -1, AdminTransaction);

    public void DebugSetLives(int value)
    {
        if (LivesEnabled) SetLives(value);
    }

    public void DebugClearLives()
    {
        DebugStopUnlimited();
        if (Lives > 0) Change(GameResourceType.Life, -Lives, AdminTransaction);
        else DebugSetLives(0);
    }

    public void DebugGrantUnlimitedMinutes(int minutes) => Change(GameResourceType.InfiniteLives, minutes, AdminTransaction);

    public void DebugStopUnlimited()
    {
        if (!HasUnlimited) return;
        CloseUnlimitedRun(AdminSource, Time.UtcNow.UtcDateTime);
        Clock.StopCountdown(UnlimitedKey);
        Listeners.Notify(LivesChanged);
    }

    /// <summary>Moves the next life's regeneration later, or earlier if negative.</summary>
    public void DebugAdjustRegen(long deltaMs)
    {
        if (!LivesEnabled || !IsRegenerating) return;
        long remaining = Math.Max(RegenRemainingMs + deltaMs, 0);
        if (remaining > RegenMs) Clock.StartRepeatingCountdown(RegenKey, remaining, isPersistent: true);
        else Clock.SetEndTime(RegenKey, Time.UtcNow.UtcDateTime.AddMilliseconds(remaining));
        Listeners.Notify(LivesChanged);
    }
}
