using System.Text;

namespace Foundation.Tests;

public sealed class WebRequestTests : AnalyticsTest
{
    [Theory]
    [InlineData(false, 200)]
    [InlineData(true, 500)]
    public void A_request_carries_its_body_and_headers_and_tells_how_it_ended(bool compress, int status)
    {
        string received = "";
        using var server = Loopback.Serve(context =>
        {
            using var body = new MemoryStream();
            context.Request.InputStream.CopyTo(body);
            byte[] bytes = compress ? CompressionUtility.Decompress(body.ToArray()) : body.ToArray();
            var headers = context.Request.Headers;
            string text = Encoding.UTF8.GetString(bytes);
            string?[] parts = [headers["Content-Type"], headers["Content-Encoding"], headers["Key"], text];
            received = context.Request.HttpMethod + " " + string.Join(' ', parts);
            context.Response.StatusCode = status;
            context.Response.Close("ök"u8.ToArray(), willBlock: false);
        });

        var result = Run(async () =>
        {
            var request = await WebRequest.PostJson(server.Prefixes.First(), """{"a":"é"}""", compress);
            return await request.SetHeader("Key", "1").SetHeader("Key", "2").SendAsync();
        });

        Assert.Equal($"POST application/json; charset=UTF-8 {(compress ? "gzip" : "")} 2 {{\"a\":\"é\"}}", received);
        Assert.Equal((status == 200, status, "ök"), (result.Success, result.ResponseCode, result.ResponseText));
    }

    [Fact]
    public void No_server_no_answer_in_time_and_a_redirection_are_results_and_not_exceptions()
    {
        using var silent = Loopback.Serve(static _ => { });
        using var redirecting = Loopback.Serve(context =>
        {
            context.Response.Redirect(silent.Prefixes.First());
            context.Response.Close();
        });

        (string, int, int)[] servers =
            [("http://127.0.0.1:1/", 180, 0), (silent.Prefixes.First(), 1, 0), (redirecting.Prefixes.First(), 180, 302)];
        foreach (var (address, timeout, code) in servers)
        {
            var result = Run(async () =>
            {
                var request = await WebRequest.PostJson(address, "{}", compress: false);
                return await request.SetTimeout(timeout).SendAsync();
            });
            Assert.False(result.Success);
            Assert.Equal(code, result.ResponseCode);
            Assert.NotEmpty(result.ResponseError!);
        }
    }

    RequestResult Run(Func<Promise<RequestResult>> send)
    {
        RequestResult? result = null;
        send().ContinueWith(answer => result = answer);
        RunUntil(() => result != null);
        return result!.Value;
    }
}
