namespace Core.Analytics;

/// <summary>A service whose balance is reported with every event.</summary>
public interface IBalanceSource
{
    BalanceSnapshot AddTo(BalanceSnapshot balances);
}
