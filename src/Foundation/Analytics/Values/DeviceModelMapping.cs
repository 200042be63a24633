using System.Diagnostics.CodeAnalysis;
using Engine.Assets;

namespace Foundation;

/// <summary>The names under which phones and tablets are sold, by those that they call themselves.</summary>
public static class DeviceModelMapping
{
    public static bool TryGetPrettyName(string modelName, [NotNullWhen(true)] out string? prettyName)
    {
        prettyName = null;
        var names = Assets.Find<StringDictionaryAsset>("devices/AppleModels");
        return names != null && names.TryGetValue(modelName, out prettyName);
    }
}
