/// <summary>Whether, and with which accounts, players can keep their progress.</summary>
public sealed class SaveProgressConfigDto
{
    public bool Enabled { get; set; }

    public bool Apple { get; set; } = true;

    public bool Google { get; set; } = true;

    public bool Facebook { get; set; } = true;
}
