namespace Game.Tests.Accounts;

/// <summary>Throws its failures one after the other, and then signs its user in.</summary>
sealed class FakeGoogle : IGoogleSignIn
{
    string? m_lastError;

    public string User { get; set; } = "";

    public Queue<(Exception Error, string? Native)> Failures { get; } = [];

    public void Configure(string webClientId) { }

    public Task<string?> SignIn()
    {
        if (!Failures.TryDequeue(out var failure)) return Task.FromResult<string?>("secret-of-" + User);
        m_lastError = failure.Native;
        return Task.FromException<string?>(failure.Error);
    }

    public void SignOut() { }

    public string? GetLastError() => m_lastError;
}
