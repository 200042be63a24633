namespace Foundation;

/// <summary>The third-party services that the game uses on phones. Each is null where there is none: on a desktop.</summary>
public static class OutsideServices
{
    public static IFirebase? Firebase { get; set; }

    public static IFacebook? Facebook { get; set; }

    public static IGoogleSignIn? Google { get; set; }

    public static IAppleSignIn? Apple { get; set; }
}
