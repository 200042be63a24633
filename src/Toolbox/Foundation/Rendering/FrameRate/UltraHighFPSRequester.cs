namespace Foundation.Rendering;

/// <inheritdoc cref="FPSRequester"/>
public sealed class UltraHighFPSRequester() : FPSRequester(FPSMode.UltraHigh);
