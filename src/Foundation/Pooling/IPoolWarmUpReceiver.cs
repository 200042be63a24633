namespace Foundation;

/// <summary>A component that can prepare something ahead of the first rent of its instance.</summary>
public interface IPoolWarmUpReceiver
{
    void OnPoolWarmUp();
}
