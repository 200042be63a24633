namespace DorvoBrumo.Ads;

/// <summary>Names the script that has decided, for reports; empty if none has.</summary>
public readonly record struct ScriptIdentity(string? Source, string? Fingerprint);
