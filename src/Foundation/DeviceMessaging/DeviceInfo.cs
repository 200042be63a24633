/*
 * Takes a snapshot of device, app and build facts when it is constructed, since each property is
 * filled once by its initializer, and turns it into JSON for the hello message. A new instance is
 * needed to pick up changed values.
 */
using System.Runtime.InteropServices;
using System.Text.Json;
using Engine.Device;
using Engine.Loop;

namespace Foundation.DeviceMessaging;

/// <summary>How the device introduces itself to the tool, which shows these names.</summary>
public sealed record DeviceInfo
{
    public string DeviceName { get; } = Platform.Facts.Name;

    public string DeviceModel { get; } = Platform.Facts.Model;

    public string OperatingSystem { get; } = Platform.Facts.OperatingSystem;

    public string DeviceType { get; } = "Desktop";

    public int ProcessorCount { get; } = Platform.Facts.ProcessorCount;

    public int SystemMemorySize { get; } = Platform.Facts.MemoryMegabytes;

    public string GraphicsDevice { get; } = Platform.Facts.GraphicsDevice;

    public string AppVersion { get; } = App.Version;

    /// <summary>
    /// Holds the description of the .NET runtime.
    /// </summary>
    public string EngineVersion { get; } = RuntimeInformation.FrameworkDescription;

    public string BundleIdentifier { get; } = App.Identifier;

    /// <summary>-1 if the build doesn't say.</summary>
    public int BuildNumber { get; } =
        int.TryParse(BuildParameters.Instance.BuildNumber, out int number) ? number : -1;

    public string BranchName { get; } = BuildParameters.Instance.BranchName;

    /// <summary>
    /// The property names become the JSON keys, so renaming a property changes what the tool
    /// receives.
    /// </summary>
    public string ToJson() => JsonSerializer.Serialize(this);
}
