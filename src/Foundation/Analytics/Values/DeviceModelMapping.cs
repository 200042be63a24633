using System.Diagnostics.CodeAnalysis;
using Engine.Assets;

namespace Foundation;

/// <summary>Maps the model identifiers of phones and tablets to their marketing names.</summary>
public static class DeviceModelMapping
{
    public static bool TryGetPrettyName(string modelName, [NotNullWhen(true)] out string? prettyName)
    {
        prettyName = null;
        var names = Assets.Find<StringDictionaryAsset>("devices/AppleModels");
        return names != null && names.TryGetValue(modelName, out prettyName);
    }
}
