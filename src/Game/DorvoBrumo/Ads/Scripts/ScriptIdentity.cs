namespace DorvoBrumo.Ads;

/// <summary>Tells reports which script has decided; empty if none has.</summary>
public readonly record struct ScriptIdentity(string? Source, string? Fingerprint);
