using System.Diagnostics.CodeAnalysis;

namespace Foundation;

public interface IConfigReader : IConfigRepo
{
    bool TryRead(string key, [NotNullWhen(true)] out string? value);

    /// <summary>For repositories that store typed values: reads the value without conversion. Tried first.</summary>
    bool TryRead<T>(string key, [MaybeNullWhen(false)] out T value)
    {
        value = default;
        return false;
    }

    bool KeyExists(string key);
}
