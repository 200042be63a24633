using Engine.Content;
using Engine.Device;
using Engine.Loop;
using Foundation.Asynchronous;

namespace Core.UI;

/// <summary>Which picture is shown. One that has yet to be downloaded is never waited for.</summary>
public sealed partial class LoadingScreen
{
    const string IndexKey = "loading_screen_index";

    [Authored] List<TemplateReference> m_loadingScreens = [];

    /// <summary>Stands in for a picture that isn't on the disk. It must ship with the game.</summary>
    [Authored] TemplateReference m_fallbackLoadingScreen = null!;

    /// <summary>The picture of the game's start, for when the game starts afresh.</summary>
    [Authored] TemplateReference? m_splashLoadingScreen;

    bool[] m_screenAvailable = [];

    /// <summary>The picture that the next show uses; it is kept from one run to the next.</summary>
    public static int NextIndex
    {
        get => Preferences.GetInt(IndexKey);
        set => Preferences.SetInt(IndexKey, value);
    }

    /// <summary>Finds out which pictures are on the disk, and downloads the others for later shows.</summary>
    public void RefreshAvailability()
    {
        m_screenAvailable = new bool[m_loadingScreens.Count];
        for (int i = 0; i < m_loadingScreens.Count; i++)
        {
            if (!m_loadingScreens[i].IsValid) continue;
            var size = Catalogue.GetDownloadSize(m_loadingScreens[i].Key);
            m_screenAvailable[i] = size.WaitForResult() == 0 && size.Status == AssetStatus.Succeeded;
            size.Release();
            if (!m_screenAvailable[i]) DownloadAsync(i).Forget();
        }
    }

    async Promise DownloadAsync(int index)
    {
        var download = Catalogue.Download(m_loadingScreens[index].Key);
        await ((IOperation)download).ToPromise();
        m_screenAvailable[index] = download.Status == AssetStatus.Succeeded;
        download.Release();
    }

    TemplateReference ChooseArt(bool useSplashArt)
    {
        if (useSplashArt && m_splashLoadingScreen is { IsValid: true }) return m_splashLoadingScreen;
        int index = Math.Clamp(NextIndex, 0, m_loadingScreens.Count - 1);
        NextIndex = (index + 1) % m_loadingScreens.Count;
        return m_screenAvailable[index] ? m_loadingScreens[index] : m_fallbackLoadingScreen;
    }
}
