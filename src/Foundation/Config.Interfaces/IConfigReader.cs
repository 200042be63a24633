using System.Diagnostics.CodeAnalysis;

namespace Foundation;

public interface IConfigReader : IConfigRepo
{
    bool TryRead(string key, [NotNullWhen(true)] out string? value);

    /// <summary>For places that hold more than text: the value as it is, without conversion. Asked first.</summary>
    bool TryRead<T>(string key, [MaybeNullWhen(false)] out T value)
    {
        value = default;
        return false;
    }

    bool KeyExists(string key);
}
