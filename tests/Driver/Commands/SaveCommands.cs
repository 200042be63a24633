using Engine.Loop;
using Foundation;

namespace Driver;

/// <summary>Puts the player into a state that would take long to reach by playing.</summary>
static class SaveCommands
{
    [Command("set KEY VALUE...", "a saved value, a setting or a variable, such as Int_CurrentLevel or Int_Coin", BeforeStart = true)]
    public static void Set(Session session, string key, string value)
    {
        var variable = Variable.IsInitialized ? FindVariable(key) : null;
        if (variable != null) SetVariable(variable, value);
        else if (!Variable.IsInitialized) SetBeforeServices(key, value);
        else Config.Set(key, value, IsInCloudSave(key) ? ConfigFlags.Synced : ConfigFlags.Default);
        GlobalSave.SaveToDisk();
        session.BackgroundWork.Finish();
        if (session.IsRunning) session.RunFrame();
    }

    /// <summary>The services find the value in the save. A variable that doesn't look there gets it once it exists.</summary>
    static void SetBeforeServices(string key, string value)
    {
        GlobalSave.WriteString(key, value);
        FrameLoop.Add(FrameStep.FrameEnd, 0, SetOnceKnown);

        void SetOnceKnown()
        {
            if (!Variable.IsInitialized) return;
            FrameLoop.Remove(FrameStep.FrameEnd, SetOnceKnown);
            var variable = FindVariable(key);
            if (variable != null && (!variable.IsPersistent || variable.ConfigName != key || IsInCloudSave(key)))
                SetVariable(variable, value);
        }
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
