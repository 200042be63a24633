using DorvoBrumo.Backend.Save;
using DorvoBrumo.Social;
using Engine.Device;
using Engine.Loop;

namespace Core.Options;

/// <summary>Exports the player's files, or wipes them.</summary>
sealed class SavedDataOptions : DebugOptions
{
    const string Diagnostics = "Diagnostics";

    readonly ArmedButton m_clearSave = new();
    readonly ArmedButton m_signOut = new();
    string? m_signOutStatus;

    [Option(Diagnostics)] public void Share_Logs() => TalvenPluginsCommon.ShareFile(LogFileUtils.ZipLogs());

    [Option(Diagnostics)]
    public void Export_Db_Files()
    {
        try
        {
            string zip = LocalDatabaseService.ExportDatabases();
            Report($"Export_Db_Files: {zip} ({new FileInfo(zip).Length} bytes)");
            TalvenPluginsCommon.ShareFile(zip);
        }
        catch (DirectoryNotFoundException)
        {
            Warn("Export_Db_Files: no db directory yet.");
        }
    }

    [Option(Account)] public string Clear_Save_Armed => m_clearSave.Describe();

    [Option(Account)]
    public void Clear_Save()
    {
        if (m_clearSave.Press()) WipeAndQuit();
        else Report($"Clear Save armed {m_clearSave.Describe()} — press {m_clearSave.PressesLeft} more to wipe.");
    }

    [Option(Account, Sort = 4)] public string Sign_Out_Armed => m_signOutStatus ?? m_signOut.Describe("press 3x (online)");

    [Option(Account, Sort = 4)] public bool Sign_Out_Deletes_Account { get; set; }

    [Option(Account, Sort = 4)]
    public void Sign_Out()
    {
        if (m_signOutStatus?.StartsWith("working", StringComparison.Ordinal) == true) return;
        m_signOutStatus = null;
        if (m_signOut.Press()) SignOutAsync().Forget();
        else Report($"Sign Out armed {m_signOut.Describe()} — press {m_signOut.PressesLeft} more.");
    }

    /// <summary>As a reinstall would: the secure store stays, and with it the way back into the account.</summary>
    static void WipeAndQuit()
    {
        Preferences.DeleteAll();
        Preferences.Save();
        // Both stay closed, or the services would save their in-memory state when the program ends.
        PlayerSaveService.Instance.Close();
        GlobalSave.CurrentFile.Delete();
        try { LocalDatabaseService.DeleteAll(); }
        catch (IOException e) { Warn("LocalDatabase wipe during Clear Save failed (continuing wipe): " + e.Message); }

        foreach (var entry in new DirectoryInfo(App.DataFolder).GetFileSystemInfos())
        {
            if (entry.Name != FileSecureStore.FolderName) DeleteUnlessInUse(entry);
        }

        App.Quit();
    }

    /// <summary>Some systems keep the open log and the databases locked; they are empty by now.</summary>
    static void DeleteUnlessInUse(FileSystemInfo entry)
    {
        try
        {
            if (entry is DirectoryInfo folder) folder.Delete(recursive: true);
            else entry.Delete();
        }
        catch (IOException e)
        {
            Warn($"{entry.Name} stays: {e.Message}");
        }
    }

    async Promise SignOutAsync()
    {
        m_signOutStatus = "working… retiring this phone on the backend";
        bool isRetired = false;
        try
        {
            isRetired = await SocialLoginService.Instance.ResetIdentityAsync(Sign_Out_Deletes_Account);
        }
        catch (Exception e) { Log.Exception(e); }

        if (isRetired)
        {
            m_signOutStatus = "working… wiping local data and quitting";
            WipeAndQuit();
            return;
        }

        m_signOutStatus = "failed — go online (dev backend), no switch/restore in progress, press 3x again";
        if (UIController.Instance != null) UIController.Instance.ShowWarningText("Sign out failed: go online and try again.");
    }
}
