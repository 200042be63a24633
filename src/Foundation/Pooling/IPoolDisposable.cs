namespace Foundation;

/// <summary>An item that holds something to be freed when its pool drops it.</summary>
public interface IPoolDisposable
{
    void PoolDispose();
}
