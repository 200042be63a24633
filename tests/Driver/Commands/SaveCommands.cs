using Foundation;

namespace Driver;

/// <summary>Puts the player into a state that would take long to reach by playing.</summary>
static class SaveCommands
{
    [Command("set KEY VALUE...", "a saved value, a setting or a variable, such as Int_Coin", BeforeStart = true)]
    public static void Set(Session session, string key, string value)
    {
        if (session.IsRunning)
        {
            Write(key, value);
            session.RunFrame();
            return;
        }

        // Services read the value from disk when they are created. Values stored elsewhere are set before their first frame.
        GlobalSave.WriteString(key, value);
        GlobalSave.SaveToDisk();
        session.BackgroundWork.Finish();
        session.Started += () =>
        {
            if (FindVariable(key) != null || IsInCloudSave(key)) Write(key, value);
        };
    }

    static void Write(string key, string value)
    {
        var variable = FindVariable(key);
        if (variable != null) SetVariable(variable, value);
        else Config.Set(key, value, IsInCloudSave(key) ? ConfigFlags.Synced : ConfigFlags.Default);
        GlobalSave.SaveToDisk();
    }

    static Variable? FindVariable(string key) =>
        Variable.AllVariables.FirstOrDefault(variable => variable.Name == key || variable.ConfigName == key);

    static void SetVariable(Variable variable, string text)
    {
        object? value;
        try { value = TypeConverter.Convert(text, typeof(string), variable.GetDataType()); }
        catch (Exception e) { throw new ScriptException($"{variable.Name} can't be \"{text}\": {e.Message}"); }

        variable.SetValueAsObject(value!);
    }

    static bool IsInCloudSave(string key) =>
        Config.TryGetReaderRepo(key, out var reader) && reader.RequiredReadFlags.Contains(ConfigFlags.Sync);
}
