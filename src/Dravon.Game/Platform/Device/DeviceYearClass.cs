namespace Dravon;

/// <summary>Rates a machine by the year in which one like it was a good phone.</summary>
public static class DeviceYearClass
{
    public const int CLASS_UNKNOWN = -1;
    public const int CLASS_2008 = 2008;
    public const int CLASS_2009 = 2009;
    public const int CLASS_2010 = 2010;
    public const int CLASS_2011 = 2011;
    public const int CLASS_2012 = 2012;
    public const int CLASS_2013 = 2013;
    public const int CLASS_2014 = 2014;

    // The most of each year from 2008 on.
    static readonly int[] MegahertzByYear = [528, 620, 1020, 1220, 1520, 2020];
    static readonly int[] MemoryMbByYear = [192, 290, 512, 1024, 1536, 2048];

    public static int CategorizeByYear() => CategorizeByYear(Machine.Processors, Machine.Megahertz, Machine.MemoryMb);

    /// <summary>The median of the three estimates. A fact that is unknown is given as 0 and left out.</summary>
    public static int CategorizeByYear(int processors, int megahertz, int memoryMb)
    {
        var byProcessors = processors switch
        {
            < 1 => CLASS_UNKNOWN,
            1 => CLASS_2008,
            <= 3 => CLASS_2011,
            _ => CLASS_2012,
        };
        List<int> years = [byProcessors, YearOf(megahertz, MegahertzByYear), YearOf(memoryMb, MemoryMbByYear)];
        years.RemoveAll(year => year == CLASS_UNKNOWN);
        years.Sort();
        return years.Count == 0 ? CLASS_UNKNOWN : (years[(years.Count - 1) / 2] + years[years.Count / 2]) / 2;
    }

    static int YearOf(int value, int[] limits) =>
        value < 1 ? CLASS_UNKNOWN : CLASS_2008 + limits.Count(limit => value > limit);
}
