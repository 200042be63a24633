using Engine.Loop;

namespace Foundation.Tests;

/// <summary>
/// A small program that saves without pause until it is killed. Its state is one number, stored many times over, so that a
/// partial write is detected. It prints the number that it found at its start, and each one that has been saved.
/// </summary>
static class SavingProgram
{
    public const string Argument = "save-until-killed";

    const int Copies = 40;
    const int Documents = 5;

    public static void Run(string dataFolder)
    {
        MainThread.Claim();
        Print("started", Environment.ProcessId);
        App.DataFolder = dataFolder;
        var documents = new LocalCache<State>("states");
        int number = ReadSave(GlobalSave.CurrentFile);
        Print("found in save", number);
        int document = ReadDocuments(documents);
        Print("found in database", document);

        while (true)
        {
            number++;
            for (int i = 0; i < Copies; i++) GlobalSave.WriteInt("copy" + i, number);
            GlobalSave.SaveToDisk();
            GlobalSave.CurrentFile.WaitForPendingSave();
            Print("saved", number);

            document++;
            // This record exists only during the step: if a deleted one came back, it would be older than the state.
            documents.CreateOrUpdate("step", new State { Number = document });
            for (int i = 0; i < Documents; i++) documents.CreateOrUpdate("copy" + i, new State { Number = document });
            documents.Delete("step");
            Print("stored", document);
        }
    }

    static int ReadSave(JsonSaveFile save)
    {
        if (!save.HasKey("copy0")) return 0;
        int number = save.ReadInt("copy0");
        for (int i = 0; i < Copies; i++) Check(save.ReadInt("copy" + i) == number, $"copy{i} in the save differs");
        return number;
    }

    /// <summary>Documents are written one by one, so the first ones may be a step ahead of the last ones.</summary>
    static int ReadDocuments(LocalCache<State> documents)
    {
        var numbers =
            Enumerable.Range(0, Documents).Select(i => documents.TryGet("copy" + i, out var copy) ? copy.Number : 0).ToArray();
        Check(numbers.SequenceEqual(numbers.OrderDescending()), "a document in the database is older than a later one");
        Check(numbers[0] - numbers[^1] <= 1, "a document in the database is more than one step old");
        Check(!documents.TryGet("step", out var step) || step.Number >= numbers[0], "a deleted document came back");
        return numbers[^1];
    }

    static void Check(bool isRight, string problem)
    {
        if (!isRight) Console.WriteLine("LOST: " + problem);
    }

    static void Print(string what, int number) => Console.WriteLine($"{what}: {number}");

    sealed class State
    {
        public int Number { get; set; }

        public string Filling { get; set; } = new('x', 3000);
    }
}
