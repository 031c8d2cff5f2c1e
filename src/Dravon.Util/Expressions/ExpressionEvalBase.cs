using System.Globalization;
using System.Text;

namespace Dravon.Util;

/// <summary>The little language in which server data writes its criteria.</summary>
/// <remarks>
/// It does not group like C#, and the data relies on that: comparisons bind tighter than sums, the logical
/// operators tightest, and equal ranks group from the right. Numbers are whole and not negative; true is exactly 1.
/// </remarks>
public abstract class ExpressionEvalBase
{
    protected const string OpenToken = "(", CloseToken = ")";

    /// <summary>An operator's position is its rank.</summary>
    const string OperatorsString = "-+/*^%<>=.'#&|()";

    /// <summary>Parentheses are evaluated by recursion, and an overflowing stack cannot be caught.</summary>
    const int DeepestNesting = 64;

    static readonly string[] Operators = [.. OperatorsString.Select(sign => sign.ToString())];

    static readonly Func<float, float, float>[] Operations =
    [
        (a, b) => a - b,
        (a, b) => a + b,
        (a, b) => a / b,
        (a, b) => a * b,
        MathF.Pow,
        (a, b) => a % b,
        (a, b) => a < b ? 1 : 0,
        (a, b) => a > b ? 1 : 0,
        (a, b) => a == b ? 1 : 0,
        (a, b) => a == b ? 0 : 1,
        (a, b) => a <= b ? 1 : 0,
        (a, b) => a >= b ? 1 : 0,
        (a, b) => a == 1 && b == 1 ? 1 : 0,
        (a, b) => a == 1 || b == 1 ? 1 : 0,
    ];

    static readonly Dictionary<(char, char), char> OperatorRemap = new()
    {
        [('<', '=')] = '\'',
        [('>', '=')] = '#',
        [('&', '&')] = '&',
        [('|', '|')] = '|',
        [('=', '=')] = '=',
        [('!', '=')] = '.',
    };

    // One for each thread: the server judges criteria too.
    [ThreadStatic]
    static StringBuilder? subExprShared;

    static StringBuilder EmptyBuilder => (subExprShared ??= new StringBuilder()).Clear();

    /// <summary>Drops the spaces and writes every operator as one character.</summary>
    public static string ConvertExpression(string expression)
    {
        var text = expression.Replace(" ", "");
        var converted = EmptyBuilder;
        for (var i = 0; i < text.Length; i++)
        {
            if (i + 1 < text.Length && OperatorRemap.TryGetValue((text[i], text[i + 1]), out var single))
            {
                converted.Append(single);
                i++;
            }
            else
            {
                converted.Append(text[i]);
            }
        }

        return converted.ToString();
    }

    /// <summary>The operators, and what stands between them.</summary>
    public static List<string> GetTokens(string expression)
    {
        var tokens = new List<string>();
        var operand = EmptyBuilder;
        foreach (var letter in expression)
        {
            if (Rank(letter) is >= 0 and var rank)
            {
                EndOperand();
                tokens.Add(Operators[rank]);
            }
            else if (letter != ' ')
            {
                operand.Append(letter);
            }
        }

        EndOperand();
        return tokens;

        void EndOperand()
        {
            if (operand.Length > 0)
                tokens.Add(operand.ToString());
            operand.Clear();
        }
    }

    /// <summary>The text in the parentheses that open at the index, which moves past the closing one.</summary>
    public static string GetSubExpression(List<string> tokens, ref int index)
    {
        var inner = EmptyBuilder;
        var depth = 1;
        for (var i = index + 1; i < tokens.Count; i++)
        {
            if (tokens[i] == OpenToken && ++depth > DeepestNesting)
                throw new ArgumentException("Parentheses nested too deeply in expression");

            if (tokens[i] == CloseToken && --depth < 1)
            {
                index = i + 1;
                return inner.ToString();
            }

            inner.Append(tokens[i]);
        }

        throw MismatchedParentheses();
    }

    /// <returns>−1 for what is no operator.</returns>
    protected static int Rank(char sign) => OperatorsString.IndexOf(sign);

    protected static Func<float, float, float> Operation(int rank) => Operations[rank];

    /// <summary>Takes the two topmost operands off the stack and combines them.</summary>
    protected static float Reduce(Stack<float> operands, Func<float, float, float> operation)
    {
        var right = operands.Pop();
        return operation(operands.Pop(), right);
    }

    protected static float ParseOperand(string token) => float.Parse(token, CultureInfo.InvariantCulture);

    protected static ArgumentException MismatchedParentheses() => new("Mis-matched parentheses in expression");
}
