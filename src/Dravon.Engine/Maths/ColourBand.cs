namespace Dravon.Engine;

/// <summary>Colours along a way from 0 to 1, blended between stops that stand in order.</summary>
public sealed class ColourBand
{
    public ColourBand()
    {
    }

    public ColourBand(params ReadOnlySpan<Stop> stops) => Stops.AddRange(stops);

    public List<Stop> Stops { get; set; } = [];

    /// <summary>Reads stops parted by blanks, "0:#ffffff 1:#ff800000", or one colour for all the way.</summary>
    public static ColourBand Parse(string text)
    {
        if (!text.Contains(':'))
            return new ColourBand(new Stop(0, Colour.Parse(text)));

        var band = new ColourBand();
        foreach (var stop in text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
        {
            if (stop.Split(':') is not [var place, var colour])
                throw new FormatException("a stop is place:colour");

            band.Stops.Add(new Stop(NumberList.Parse(place, 1)[0], Colour.Parse(colour)));
        }

        return band;
    }

    /// <returns>White without stops.</returns>
    public Colour At(float t)
    {
        for (var i = 0; i < Stops.Count; i++)
        {
            if (t >= Stops[i].Place)
                continue;

            var (before, after) = (Stops[Math.Max(i - 1, 0)], Stops[i]);
            return Colour.Lerp(before.Colour, after.Colour, Maths.InverseLerp(before.Place, after.Place, t));
        }

        return Stops.Count == 0 ? Colour.White : Stops[^1].Colour;
    }

    public record struct Stop(float Place, Colour Colour);
}
