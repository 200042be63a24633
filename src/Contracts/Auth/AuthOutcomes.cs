/*
 * Fixes the texts that an AuthSessionResponse carries as its outcome. They are written in snake
 * case, so unlike the error codes they differ from their constants' names.
 */
namespace ZarederIdeve.Contracts.Auth;

/// <summary>How a session came about.</summary>
public static class AuthOutcomes
{
    public const string Created = "created";
    public const string InstallReplayed = "install_replayed";
    public const string DeviceKey = "device_key";
    public const string DeviceId = "device_id";
    public const string LegacyDevice = "legacy_device";
    public const string Migrated = "migrated";
    public const string Refreshed = "refreshed";
    public const string Replaced = "replaced";
}
