namespace Foundation;

/// <summary>A component that takes values from an observer beside it.</summary>
public interface IConsumer<T>
{
    void Consume(T value);
}
