namespace Dravon.Util;

/// <summary>Evaluates a criterion of server data at once.</summary>
public sealed class ExpressionEval : ExpressionEvalBase
{
    /// <summary>Never fails: a bad text gives 0 and a line in the log.</summary>
    public static float Eval(string expression)
    {
        try
        {
            return Eval(expression, convertExpression: true);
        }
        catch (Exception failure)
        {
            Log.Error($"ExpressionEval exception: {expression} :{failure}");
            return 0;
        }
    }

    /// <summary>Throws for unmatched parentheses, an operand that is no number and a missing operand.</summary>
    public static float Eval(string expression, bool convertExpression)
    {
        var tokens = GetTokens(convertExpression ? ConvertExpression(expression) : expression);
        var values = new Stack<float>();
        var ranks = new Stack<int>();
        var index = 0;
        while (index < tokens.Count)
        {
            if (tokens[index] == OpenToken)
            {
                values.Push(Eval(GetSubExpression(tokens, ref index), convertExpression: false));
                continue;
            }

            var token = tokens[index++];
            if (token == CloseToken)
                throw MismatchedParentheses();

            var rank = Rank(token[0]);
            if (rank < 0)
            {
                values.Push(ParseOperand(token));
                continue;
            }

            while (ranks.Count > 0 && rank < ranks.Peek())
                values.Push(Reduce(values, Operation(ranks.Pop())));
            ranks.Push(rank);
        }

        while (ranks.Count > 0)
            values.Push(Reduce(values, Operation(ranks.Pop())));
        return values.Pop();
    }
}
