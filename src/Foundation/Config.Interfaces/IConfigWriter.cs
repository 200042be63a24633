namespace Foundation;

public interface IConfigWriter : IConfigRepo
{
    /// <summary>Values then come through <see cref="Write{T}"/>, as text.</summary>
    bool SupportsGenericWrites => false;

    void Write(string key, string value, ConfigFlags flags);

    void Write<T>(string key, T value, ConfigFlags flags) =>
        throw new NotImplementedException("Generic writes are not supported by this config writer.");

    void Delete(string key);

    /// <summary>
    /// Whether every lasting write of the key has to reach this repository, which would otherwise go on giving its older value.
    /// </summary>
    bool Requires(string key) => false;
}
