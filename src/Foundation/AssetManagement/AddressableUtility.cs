using Engine.Content;
using Engine.Logging;

namespace Foundation;

public static class AddressableUtility
{
    /// <summary>Whether an asset can be loaded without a download. All that ships with the game can.</summary>
    public static bool AnyVersionCached(AssetReference reference)
    {
        var request = Catalogue.Locate(reference.Key);
        bool isFound = request.WaitForResult() is { Count: > 0 };
        request.Release();
        if (!isFound) EngineLog.Error($"No resource locations found for asset reference {reference}");
        return isFound;
    }
}
