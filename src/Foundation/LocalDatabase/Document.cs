namespace Foundation;

/// <summary>What is stored of one object of a <see cref="LocalCache{T}"/>.</summary>
sealed class Document<T>
{
    public string Id { get; set; } = "";

    public DateTime LastModified { get; set; }

    public T Value { get; set; } = default!;
}
