namespace Dravon;

// Sharing room among tracks. Nothing here calls a child, so one scratch array serves all grids.
public partial class UIGrid
{
    /// <summary>Auto tracks first, by what they need; then the others, by what they would like.</summary>
    static readonly Comparison<UIGridLayout> SpanPreferredDistributionOrderComparer = (x, y) =>
        x.UserSize.IsAuto != y.UserSize.IsAuto
            ? y.UserSize.IsAuto.CompareTo(x.UserSize.IsAuto)
            : x.PreferredSize.CompareTo(y.PreferredSize);

    /// <summary>Auto tracks last; each part by how large its tracks may become.</summary>
    static readonly Comparison<UIGridLayout> SpanMaxDistributionOrderComparer = (x, y) =>
        x.UserSize.IsAuto != y.UserSize.IsAuto
            ? x.UserSize.IsAuto.CompareTo(y.UserSize.IsAuto)
            : x.SizeCache.CompareTo(y.SizeCache);

    /// <summary>The star that reaches its maximum first comes first.</summary>
    static readonly Comparison<UIGridLayout> StarDistributionOrderComparer = (x, y) =>
        x.SizeCache.CompareTo(y.SizeCache);

    /// <summary>The track with the least to give comes first.</summary>
    static readonly Comparison<UIGridLayout> DistributionOrderComparer = (x, y) =>
        (x.SizeCache - x.MinSize).CompareTo(y.SizeCache - y.MinSize);

    static UIGridLayout[] tempDefinitions = new UIGridLayout[16];

    /// <summary>Grows the tracks of a span until together they hold <paramref name="requestedSize"/>.</summary>
    static void EnsureMinSizeInDefinitionRange(UIGridLayout[] definitions, int start, int count, float requestedSize)
    {
        var range = Scratch(count);
        definitions.AsSpan(start, count).CopyTo(range);
        float min = 0, preferred = 0, max = 0, largestMax = 0;
        var autoCount = 0;
        foreach (var track in range)
        {
            track.SizeCache = MathF.Max(track.MaxSize, track.MinSize);
            min += track.MinSize;
            preferred += track.PreferredSize;
            max += track.SizeCache;
            largestMax = MathF.Max(largestMax, track.SizeCache);
            autoCount += track.UserSize.IsAuto ? 1 : 0;
        }

        if (requestedSize < Epsilon || requestedSize <= min)
            return;

        if (requestedSize <= preferred)
        {
            GrowTowardPreferred(range, autoCount, requestedSize);
        }
        else if (requestedSize <= max)
        {
            range.Sort(SpanMaxDistributionOrderComparer);
            var left = GrowTowardMax(range[..^autoCount], requestedSize - preferred);
            GrowTowardMax(range[^autoCount..], left);
        }
        else
        {
            GrowBeyondMax(range, requestedSize, max, largestMax);
        }
    }

    /// <summary>Auto tracks stay as they are; the others share the rest.</summary>
    static void GrowTowardPreferred(Span<UIGridLayout> range, int autoCount, float left)
    {
        range.Sort(SpanPreferredDistributionOrderComparer);
        for (var i = 0; i < range.Length; i++)
        {
            var size = i < autoCount ? range[i].MinSize : MathF.Min(left / (range.Length - i), range[i].PreferredSize);
            range[i].UpdateMinSize(size);
            left -= size;
        }
    }

    /// <returns>What the tracks could not take.</returns>
    static float GrowTowardMax(Span<UIGridLayout> tracks, float left)
    {
        for (var i = 0; i < tracks.Length; i++)
        {
            var before = tracks[i].PreferredSize;
            tracks[i].UpdateMinSize(MathF.Min(before + left / (tracks.Length - i), tracks[i].SizeCache));
            left -= tracks[i].MinSize - before;
        }

        return left;
    }

    /// <summary>The smaller tracks grow faster, until all are equal.</summary>
    static void GrowBeyondMax(Span<UIGridLayout> range, float requestedSize, float max, float largestMax)
    {
        var equal = requestedSize / range.Length;
        var catchingUp = largestMax - equal >= Epsilon;
        var share = (requestedSize - max) / (range.Length * largestMax - max);
        foreach (var track in range)
            track.UpdateMinSize(catchingUp ? track.SizeCache + share * (largestMax - track.SizeCache) : equal);
    }

    static void ResolveStar(UIGridLayout[] definitions, float availableSize)
    {
        var stars = Scratch(definitions.Length);
        var count = 0;
        foreach (var track in definitions)
        {
            if (track.SizeType == LayoutTimeSizeType.Star)
                stars[count++] = track;
            else
                availableSize -= track.SizeType == LayoutTimeSizeType.Auto ? track.MinSize : track.MeasureSize;
        }

        ShareAmongStars(stars[..count], availableSize);
        foreach (var star in stars[..count])
            star.MeasureSize = star.SizeCache;
    }

    /// <summary>Leaves each track's size in its SizeCache and its start in its FinalOffset.</summary>
    static void SetFinalSize(UIGridLayout[] definitions, float finalSize)
    {
        var stars = Scratch(definitions.Length);
        var count = 0;
        var spare = finalSize;
        foreach (var track in definitions)
        {
            var length = track.UserSize;
            if (length.IsStar)
            {
                stars[count++] = track;
                continue;
            }

            var size = length.IsAbsolute ? UIUtility.AdjustForDefinition(length.Value) : track.MinSizeForArrange;
            track.SizeCache = Limit(size, track.MinSizeForArrange, track.MaxSize);
            spare -= track.SizeCache;
        }

        spare = ShareAmongStars(stars[..count], spare);
        if (spare <= -Epsilon)
            Shrink(definitions, -spare);

        var offset = 0f;
        foreach (var track in definitions)
        {
            track.FinalOffset = offset;
            offset += track.SizeCache;
        }

        definitions[0].FinalOffset = offset;
    }

    /// <summary>Leaves each star's size in its SizeCache. What one cannot take goes to those after it.</summary>
    /// <returns>The room that is left; negative if the stars' minimum sizes do not fit.</returns>
    static float ShareAmongStars(Span<UIGridLayout> stars, float room)
    {
        foreach (var star in stars)
        {
            var weight = star.UserSize.Value >= Epsilon ? MathF.Min(star.UserSize.Value, StarClip) : 0;
            star.MeasureSize = weight;
            star.SizeCache = weight == 0 ? 0 : MathF.Min(MathF.Max(star.MinSize, star.MaxSize), StarClip) / weight;
        }

        stars.Sort(StarDistributionOrderComparer);
        var weights = 0f;
        for (var i = stars.Length - 1; i >= 0; i--)
            stars[i].SizeCache = weights += stars[i].MeasureSize;

        foreach (var star in stars)
        {
            var share = star.MeasureSize == 0 ? 0 : MathF.Max(room, 0) * (star.MeasureSize / star.SizeCache);
            star.SizeCache = Limit(share, star.MinSize, star.MaxSize);
            room -= star.SizeCache;
        }

        return room;
    }

    /// <summary>Each track gives an equal share of what is still missing, but never goes below its minimum.</summary>
    static void Shrink(UIGridLayout[] definitions, float missing)
    {
        var tracks = Scratch(definitions.Length);
        definitions.CopyTo(tracks);
        tracks.Sort(DistributionOrderComparer);
        for (var i = 0; i < tracks.Length; i++)
        {
            var given = Limit(missing / (tracks.Length - i), 0, tracks[i].SizeCache - tracks[i].MinSizeForArrange);
            tracks[i].SizeCache -= given;
            missing -= given;
        }
    }

    static Span<UIGridLayout> Scratch(int count)
    {
        if (tempDefinitions.Length < count)
            tempDefinitions = new UIGridLayout[2 * count];

        return tempDefinitions.AsSpan(0, count);
    }
}
