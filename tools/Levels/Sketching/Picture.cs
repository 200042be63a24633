using System.Numerics;
using System.Text.RegularExpressions;

namespace Levels;

/// <summary>
/// The toys and tables in rows of text. A cell is two characters wide and one row high; x counts from the start of the rows,
/// y from the top of the lowest table, or from the last row if there is none.
/// </summary>
sealed partial class Picture
{
    readonly List<string> m_rows;

    public Picture(List<string> lines)
    {
        m_rows = lines.ConvertAll(static line => line.Split(':')[0]);
        int floor = m_rows.FindLastIndex(static row => row.Contains('='));
        if (floor < 0) floor = m_rows.Count;

        // Bottom up, since stacks come to rest sooner in that order.
        for (int row = m_rows.Count - 1; row >= 0; row--)
        {
            ReadToys(row, floor - row - 1);
            ReadTables(row, floor - row, lines[row].Split(':').ElementAtOrDefault(1) ?? "");
        }

        Left = Toys.Select(static toy => toy.Place.X - toy.Size.X / 2).Concat(Tables.Select(static table => table.Left)).Min();
        Right = Toys.Select(static toy => toy.Place.X + toy.Size.X / 2).Concat(Tables.Select(static table => table.Right)).Max();
    }

    public List<Toy> Toys { get; } = [];

    public List<TableSketch> Tables { get; } = [];

    public float Left { get; }

    public float Right { get; }

    [GeneratedRegex("=+")]
    private static partial Regex TableRun { get; }

    char At(int row, int column) => row >= 0 && column < m_rows[row].Length ? m_rows[row][column] : ' ';

    void ReadToys(int row, float bottom)
    {
        for (int column = 0; column < m_rows[row].Length; column++)
        {
            char letter = At(row, column);
            if (letter is ' ' or '.' or '-' or '|' or '=') continue;
            int width = 1, height = 1;
            while (At(row, column + 2 * width) == '-') width++;
            while (At(row - height, column) == '|') height++;
            var toy = Legend.Find(letter, At(row, column + 1), width, height);
            Toys.Add(toy with { Place = new Vector3((column + width) / 2f, bottom + height / 2f, 0) });
            column += 2 * width - 1;
        }
    }

    /// <param name="options">For each table of the row, with ';' between them; a single one serves all.</param>
    void ReadTables(int row, float top, string options)
    {
        string[] each = options.Split(';');
        foreach (var (index, run) in TableRun.Matches(m_rows[row]).Index())
        {
            var words = new Words(each[Math.Min(index, each.Length - 1)], TableSketch.Options);
            Tables.Add(new TableSketch(new Vector3((2 * run.Index + run.Length + 1) / 4f, top, 0), (run.Length + 1) / 2f, words));
        }
    }
}
