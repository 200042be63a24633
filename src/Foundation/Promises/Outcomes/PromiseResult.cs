namespace Foundation.Promises;

/// <summary>Lets an awaiter that doesn't know the result's type discard it.</summary>
abstract class PromiseResult
{
    public abstract void ConsumeIfExists(Promise promise);
}
