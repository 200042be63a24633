namespace Core.UI.Palettes;

/// <summary>An entry of an authored list that maps keys to values.</summary>
public sealed class KeyValue<TKey, TValue> where TKey : struct
{
    [Authored] public TKey Key { get; set; }

    [Authored] public TValue? Value { get; set; }
}
