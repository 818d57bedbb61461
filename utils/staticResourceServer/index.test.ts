/*
 * Exercises the page server over real connections: which file answers a path, how long it may be
 * cached, which port is taken, and what passes to the service behind it. Most tests build their
 * setting with serve, which starts a page server on a fresh folder and a small HTTP service whose
 * listener the test supplies. A file's content is its own path, so the body of a reply shows which
 * file was chosen. Tests that must keep something from the service check that its listener was not
 * called.
 */
import { once } from 'node:events';
import { symlinkSync } from 'node:fs';
import { createServer, type IncomingMessage, type OutgoingHttpHeaders, type RequestListener, request } from 'node:http';
import { Server } from 'node:net';
import { join } from 'node:path';
import { buffer, text } from 'node:stream/consumers';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { getStore } from '../../core/store';
import { finishWriting } from '../../core/tool/writeWhole';
import { systemClock } from '../../platform/clock';
import type { TabHost } from '../../platform/index';
import { claimRun, holdPort, makeFolder } from '../../tests/support/isolatedRun';
import { PAGE_COOKIE, servePages } from '../../tests/support/servePages';
import { isDeviceServiceEndpoint } from '../deviceServiceEndpoint';
import {
  registerLocalHttpApiRedirect,
  registerServicePictures,
  startStaticResourceServer,
  stopStaticResourceServer,
} from './index';
import { rewriteHtmlWithBase } from './indexDocument';
import { serveRoute } from './shellRoutes';
import { warmStaticResourceCache } from './warmCache';

/**
 * The config.json at the root lies outside the two served folders, so a path that escapes them
 * would find something to return. Two apps own an asset of the same name, which leaves the choice
 * to the referer.
 */
const FILES = [
  'config.json',
  'index.html',
  'static/splash.html',
  'web/veskos/index.html',
  'web/veskos/config.js',
  'web/veskos/logo.png',
  'web/veskos/static/a-QTRvPWtT.png',
  'web/veskos/static/b-QTRvPWtT.PNG',
  'web/veskos/config/uiFeature/a.json',
  'web/veskos/config/devices/c-QTRvPWtT.png',
  'web/veskos/entry/production/index.html',
  'web/veskos/entry/companion-manage/index.html',
  'web/veskos/entry/virtual-console/index.html',
  'web/orlanmini/index.html',
  'web/orlanmini/static/a-QTRvPWtT.png',
];

/** Starts a page server whose files hold their own path, in front of a service that does what the test says. */
async function serve(onServiceRequest?: RequestListener, tabs?: TabHost) {
  const { ports } = await claimRun();
  const rootPath = makeFolder(Object.fromEntries(FILES.map((path) => [path, path])));
  // The link lies in a served folder but its real path does not, and the real path is what counts.
  symlinkSync(join(rootPath, 'config.json'), join(rootPath, 'web/veskos/link.json'));
  const logged = vi.fn();
  const logger = { info: logged, warn: logged, error: logged };
  const { origin, headers: own } = await servePages({ rootPath, logger, port: ports.page, tabs });

  const service = createServer(onServiceRequest);
  // Without a listener nothing answers at the address registered below, which the 502 test relies
  // on.
  if (onServiceRequest) await once(service.listen(ports.http, '127.0.0.1'), 'listening');
  // Closing alone would wait for requests that a test has left unanswered.
  onTestFinished(() => void service.close().closeAllConnections());
  registerLocalHttpApiRedirect(`http://127.0.0.1:${ports.http}`);
  registerServicePictures(`http://127.0.0.1:${ports.http}`);

  // Sends a request. `fetch` would tidy the path and forbid the headers.
  const open = (path: string, headers: OutgoingHttpHeaders = {}, method = 'GET') =>
    request(origin, { path, headers: { cookie: own.cookie, ...headers }, method, agent: false });
  // Headers given by a test win over the page's own cookie, which is how the cases with an empty
  // or wrong cookie are made.
  async function get(path: string, headers?: OutgoingHttpHeaders, method?: string, body?: Buffer | string) {
    // The wait rejects if the connection ends before the headers come, and reading the text
    // rejects if the body breaks off.
    const [reply] = (await once(open(path, headers, method).end(body), 'response')) as [IncomingMessage];
    return { status: reply.statusCode, headers: reply.headers, body: await text(reply) };
  }
  return { origin, own, service, open, get, logged };
}

describe('files', () => {
  // For example, "/switcher/static/a-QTRvPWtT.png" loses what stands before "/static/" and then
  // gets "/web/veskos" in front. "/login" has no extension, so its segment is looked up and leads
  // to the entry "production". An escaped ".." survives the address parser and is refused after
  // decoding. In the last case the referer makes ".." the app, and the path normalizes to
  // "/config.js" at the root, which is not served.
  test.for([
    ['/', 'web/veskos/index.html'],
    ['/web', 'web/veskos/index.html'],
    ['/switcher/screen', 'web/veskos/index.html'],
    ['/login', 'web/veskos/entry/production/index.html'],
    ['/companion-console/a', 'web/veskos/entry/companion-manage/index.html'],
    ['/web/veskos/entry/virtual-console/keys', 'web/veskos/entry/virtual-console/index.html'],
    ['/keys', 'web/veskos/entry/virtual-console/index.html', 'http://x/web/veskos/entry/virtual-console/'],
    ['/web/orlanmini/route', 'web/orlanmini/index.html'],
    ['/shell-static/splash.html?version=1', 'static/splash.html'],
    ['/switcher/static/a-QTRvPWtT.png', 'web/veskos/static/a-QTRvPWtT.png'],
    ['/static/a-QTRvPWtT.png', 'web/orlanmini/static/a-QTRvPWtT.png', 'http://x/web/orlanmini/index.html'],
    ['/static/a-QTRvPWtT.png', 'web/veskos/static/a-QTRvPWtT.png', 'http://x/web/veskos/index.html'],
    ['/web/veskos/entry/production/config.js', 'web/veskos/config.js'],
    ['/web/veskos/switcher/config/uiFeature/a.json', 'web/veskos/config/uiFeature/a.json'],
    ['/web/veskos/static/none-QTRvPWtT.png', 'Not found'],
    ['/%E0%A4%A', 'Not found'],
    ['/web/%2e%2e%2fconfig.json', 'Not found'],
    ['/shell-static/..%5cconfig.json', 'Not found'],
    ['/shell-static/../../config.json', 'Not found'],
    ['/web/veskos/..%2f..%2f..%2f..%2f..%2fetc/passwd', 'Not found'],
    ['/web/veskos/link.json', 'Not found'],
    ['/web/veskos/logo.png%00.js', 'Not found'],
    ['/config.js', 'Not found', 'http://x/web/..'],
  ])('%s is %s', async ([path = '', expected, referer = '']) => {
    const { status, body } = await (await serve()).get(path, { referer });
    expect([status, body]).toEqual([expected === 'Not found' ? 404 : 200, expected]);
  });

  test('only hashed assets outside the configuration are kept for a year, and only they are warmed', async () => {
    const { origin, get } = await serve();
    // Only the first is kept for a year. The pattern for hashed names is case-sensitive, so ".PNG"
    // fails it, "logo" is shorter than seven characters, and a "/config/" in the path rules out
    // even a hashed name.
    const paths = [
      '/static/a-QTRvPWtT.png',
      '/static/b-QTRvPWtT.PNG',
      '/logo.png',
      '/config/devices/c-QTRvPWtT.png',
      '/',
    ];
    const rules = await Promise.all(paths.map(async (path) => (await get(path)).headers['cache-control']));
    expect(rules).toEqual(['public, max-age=31536000, immutable', ...Array(4).fill('no-cache')]);

    // Addresses of orlanmini answer 500, which has to be counted as a failure without ending the
    // run.
    const fetchCached = vi.fn(async (url: string) => (url.includes('orlanmini') ? 500 : 200));
    expect(await warmStaticResourceCache({ session: { fetchCached } })).toEqual({
      warmed: 2,
      failed: 1,
      total: 3,
    });
    expect(fetchCached).toHaveBeenCalledWith(`${origin}/web/veskos/static/a-QTRvPWtT.png`);
  });

  test('conditions give 304, except for an index document', async () => {
    const { get } = await serve();
    const { etag = '', 'last-modified': since } = (await get('/logo.png')).headers;
    // The first condition hides the tag in a list and leaves off its first two characters, the
    // "W/" of a weak tag. A date that cannot be read is ignored. In the last one the tag does not
    // match, and that outranks the matching date.
    const conditions = [
      { 'if-none-match': `"x", ${etag.slice(2)}` },
      { 'if-modified-since': since },
      { 'if-modified-since': 'soon' },
      { 'if-none-match': '"x"', 'if-modified-since': since },
    ];
    const replies = await Promise.all([
      ...conditions.map((headers) => get('/logo.png', headers)),
      get('/', { 'if-none-match': '*' }),
    ]);
    expect(replies.map(({ status }) => status)).toEqual([304, 304, 200, 200, 200]);
    // A HEAD reply names the length that a GET would have: "web/veskos/index.html" has 21
    // characters, and without a head element no base is added to it.
    expect(await get('/', {}, 'HEAD')).toMatchObject({ body: '', headers: { 'content-length': '21' } });
    expect(await get('/', {}, 'PUT')).toMatchObject({ status: 405, headers: { allow: 'GET, HEAD' } });
  });

  // The first case shows that "header" is not taken for "head" and that the case of the tag does
  // not matter. In the second the existing base stays, root addresses get the app's folder in
  // front, and "//b" is left alone because it names another host.
  test.for([
    ['<header><HEAD a><i src="/a">', '/web/veskos/', '<header><HEAD a>\n    <base href="/web/veskos/" /><i src="/a">'],
    [`<head><base x><i data-src='/a' href="//b">`, '/web/mini/', `<head><base x><i data-src='/web/mini/a' href="//b">`],
  ] as const)('an index document gets its base: %s', ([html, base, expected]) => {
    expect(rewriteHtmlWithBase(html, base)).toBe(expected);
  });
});

test('a picture on a disk that does not answer frees its connection, which CUT may need', async () => {
  const { get } = await serve();
  // This promise never settles, so the request can end only if the server itself gives up on it.
  serveRoute('/shell/disk-pictures/', () => new Promise(() => {}));
  await expect(get('/shell/disk-pictures/a.png')).rejects.toThrow();
});

// The last column is the distance from the base port. With 2 and 3 in use, tintaflux goes on to 14
// and passes over 4 to 13.
test.for([
  ['vesko-ec', [0], 1],
  ['tintaflux', [], 2],
  ['tintaflux', [2, 3], 14],
] as const)(
  'callers share one start; %s takes no port of another application when %j are in use',
  async ([appName, taken, next]) => {
    const { ports, folder } = await claimRun();
    for (const place of taken) await holdPort(ports.page + place);
    const options = { cookie: PAGE_COOKIE, rootPath: folder, port: ports.page, appName };
    // Both calls are made before either has finished, so the second must get the result of the
    // first start and not a port of its own.
    const [one, other] = await Promise.all([1, 2].map(() => startStaticResourceServer(options)));
    // Stopping before the check leaves no server behind when the check fails.
    await stopStaticResourceServer();
    expect([one?.port, other]).toEqual([ports.page + next, one]);
  },
);

test('a port that Windows keeps for itself is passed over', async () => {
  const { ports, folder } = await claimRun();
  // Only the first attempt fails, and the next one reaches the real method. The error comes in a
  // microtask, after listen has returned, as a real server reports it.
  const listen = vi.spyOn(Server.prototype, 'listen').mockImplementationOnce(function (this: Server) {
    queueMicrotask(() => this.emit('error', Object.assign(new Error(), { code: 'EACCES' })));
    return this;
  });
  // The spy sits on the prototype that all servers share, so it must not outlive this test.
  onTestFinished(() => listen.mockRestore());
  onTestFinished(stopStaticResourceServer);
  const { port } = await startStaticResourceServer({ cookie: PAGE_COOKIE, rootPath: folder, port: ports.page });
  expect(port).toBe(ports.page + 1);
});

describe('the way to the service', () => {
  // Sends back what arrived, so a test can compare it with what was sent. The body travels as hex
  // because bytes such as 0 and 255 would not survive as text. The unusual status and the doubled
  // header show that the reply is passed on as it is.
  const echo: RequestListener = async (incoming, response) => {
    const { method, url, headers } = incoming;
    const body = (await buffer(incoming)).toString('hex');
    response.writeHead(207, { seq: ['8', '9'] }).end(JSON.stringify({ method, url, headers, body }));
  };

  test.for([
    ['DELETE', {}, 'DELETE'],
    ['POST', { 'X-Method': 'GET' }, 'GET'],
    ['POST', { 'X-Method': 'DELETE' }, 'POST'],
  ] as const)('%s with %j arrives whole as %s', async ([sent, extra, method]) => {
    const { origin, get } = await serve(echo);
    // The double slash, the escaped slash and the quotes would change if the address were parsed
    // and rebuilt on the way.
    const url = "/vesko/v1/a//b?c=%2F&d='x'";
    const headers = { authorization: 'token', ip: '127.0.0.11', origin, 'content-length': '2' };
    const reply = await get(url, { ...headers, ...extra }, sent, Buffer.from([0, 255]));
    expect(reply).toMatchObject({ status: 207, headers: { seq: '8, 9' } });
    expect(JSON.parse(reply.body)).toMatchObject({ method, url, headers, body: '00ff' });
  });

  // Each case spoils one part of a request that would otherwise pass. The long host only begins
  // like the local address, so comparing beginnings would let it through.
  test.for([
    { cookie: '' },
    { cookie: 'console=guess' },
    { host: 'evil.example' },
    { origin: 'http://evil.example' },
    { origin: 'null' },
    { host: '127.0.0.1.evil.example:32080' },
    { 'sec-fetch-site': 'same-site', 'sec-fetch-dest': 'document' },
    { 'sec-fetch-site': 'cross-site', 'sec-fetch-dest': 'document' },
  ])('a request with %j gets no page, file or answer', async (headers) => {
    const reached = vi.fn(echo);
    const { origin, own, get } = await serve(reached);
    const paths = ['/', '/logo.png', '/vesko/v1/a', '/service-pictures/a.png', '/shell/bytes/1'];
    const replies = await Promise.all(paths.map((path) => get(path, headers)));
    const log = await get('/shell-log', headers, 'POST', 'x');
    // Five paths and the log make six refusals.
    expect([...replies, log].map(({ status }) => status)).toEqual(Array(6).fill(403));
    // The case's headers come last and replace the page's own. The error of a refused socket
    // carries the status, here 403.
    const socket = new WebSocket(`${origin}/vesko/v1/ws`, { headers: { ...own, ...headers } });
    await expect(once(socket, 'open')).rejects.toThrow('403');
    expect(reached).not.toHaveBeenCalled();
  });

  test('a browser gets the key by the whole address alone, also through the link of a foreign page', async () => {
    const tabs = { path: '/tab/', answer: async () => ({ status: 204 }), connect() {} };
    const { get } = await serve(undefined, tabs);
    const stranger = { cookie: '', 'sec-fetch-site': 'cross-site' };
    // A wrong key in the address is refused, even though this path needs no cookie.
    expect((await get('/open/guess', stranger)).status).toBe(403);
    const { status, headers } = await get(`/open/${PAGE_COOKIE.value}`, stranger);
    expect(status).toBe(200);
    const cookie = headers['set-cookie']?.[0]?.split('; ') ?? [];
    expect(cookie).toEqual(expect.arrayContaining(['HttpOnly', 'SameSite=Strict']));
    // The first part of the cookie is its name and value, which is all that a browser sends back.
    expect((await get('/', { cookie: cookie[0] })).status).toBe(200);
  });

  test.for(['127.0.0.1:9000', 'localhost:9000', 'localhost', '[::1]:9000'])(
    'a tunnel may have another port than the server: %s',
    async (host) => {
      const { origin, get } = await serve(echo);
      // This is the address as the browser sees it, with a port that may differ from the server's.
      const seen = `http://${host}`;
      const headers = { host, origin: seen, referer: `${seen}/web/`, 'sec-fetch-site': 'same-origin' };
      expect((await get('/', headers)).status).toBe(200);
      const { headers: passed } = JSON.parse((await get('/vesko/v1/a', headers)).body);
      // The service is told the server's own origin, in the referer too, and not the one of the
      // tunnel.
      expect(passed).toMatchObject({ origin, referer: `${origin}/web/` });
    },
  );

  // The first path climbs out of the command folder. The other two ask for a file that is no
  // picture, and a query that ends in ".png" does not make it one.
  test.for([
    '/vesko/v1/../../simulator/state.json',
    '/service-pictures/simulator/state.json',
    '/service-pictures/simulator/state.json?as=a.png',
  ])('%s does not reach it', async (path) => {
    const reached = vi.fn(echo);
    expect((await (await serve(reached)).get(path)).status).toBe(404);
    expect(reached).not.toHaveBeenCalled();
  });

  // Browsers send "no-cors" for embedded content such as images, and "navigate" when an address is
  // opened.
  test.for(['no-cors', 'navigate'])('it takes no command from what a page merely shows, as by %s', async (mode) => {
    const reached = vi.fn(echo);
    await (await serve(reached)).get('/vesko/v1/a', { 'sec-fetch-mode': mode });
    expect(reached).not.toHaveBeenCalled();
  });

  test('neither the service nor the log gets the key', async () => {
    const { own, get, logged } = await serve(echo);
    // Makes sure that the key was really sent, since otherwise the checks for its absence would
    // prove nothing. The logged path below does the same for the log.
    expect(own.cookie).toContain(PAGE_COOKIE.value);
    const { headers } = JSON.parse((await get('/vesko/v1/a')).body);
    expect(headers).not.toHaveProperty('cookie');
    expect(logged.mock.calls.join()).toContain('/vesko/v1/a');
    expect(logged.mock.calls.join()).not.toContain(own.cookie);
  });

  test('a picture of the service is asked for by its own path, each time anew', async () => {
    const reply = await (await serve(echo)).get('/service-pictures/files/a.png?tempid=1');
    // The prefix is taken off, while the query stays.
    expect(JSON.parse(reply.body)).toMatchObject({ method: 'GET', url: '/files/a.png?tempid=1' });
    expect(reply.headers['cache-control']).toBe('no-cache');
  });

  test('a service that is not there is an error, for requests and sockets', async () => {
    const { origin, own, get } = await serve();
    expect((await get('/vesko/v1/a')).status).toBe(502);
    await expect(once(new WebSocket(`${origin}/vesko/v1/ws`, { headers: own }), 'open')).rejects.toThrow('502');
  });

  test('a reply that breaks off is no reply, and a page that gives up frees the service', async () => {
    const { service, open, get } = await serve((incoming, response) => {
      // The connection is cut once the first half has been written, so the page must see a failure
      // and not a short but complete reply.
      if (incoming.url?.endsWith('half')) response.write('{"code":0', () => response.destroy());
    });
    await expect(get('/vesko/v1/half')).rejects.toThrow();

    // Destroying the request raises an error on it, which would fail the test without a handler.
    const waiting = open('/vesko/v1/silent')
      .on('error', () => {})
      .end();
    // The page may give up only after its request has reached the service, or there would be
    // nothing to free.
    const [, response] = await once(service, 'request');
    waiting.destroy();
    await once(response, 'close');
  });

  test.for([
    [{ code: 0 }, []],
    [{ code: 7, message: 'disk full' }, [{ path: '/media/Show.vprj', reason: expect.stringContaining('disk full') }]],
  ])('a quit waits for a project file after its page has gone, and learns of the end: %j', async ([reply, lost]) => {
    // The listener does nothing, so the service answers only when the test says so.
    const { service, open } = await serve(() => {});
    const sent = open('/vesko/v1/vexhub/project/export', {}, 'POST').on('error', () => {});
    sent.end('{"filePath":"/media/Show.vprj"}');
    const [, response] = await once(service, 'request');
    sent.destroy();
    // The wait begins while the reply is still open and is not awaited yet. The service answers
    // after the page's connection has closed, so the outcome cannot depend on the page.
    const finished = finishWriting(systemClock, 5000);
    await new Promise((resolve) => sent.on('close', resolve));
    response.end(JSON.stringify(reply));
    await finished;
    // Code 0 leaves no entry, while another code records the path with the service's message in
    // the reason.
    expect(getStore().get('unsavedFiles')).toEqual(lost);
  });

  test('a WebSocket passes both ways, and does not hold up the stop', async () => {
    const { origin, own, service } = await serve(echo);
    // The reply repeats what the service saw at the handshake, so "undefined" in the expected text
    // shows that the cookie was held back.
    new WebSocketServer({ server: service }).on('connection', (peer, { url, headers }) => {
      peer.on('message', (data) => peer.send(`${url} ${headers.authorization} ${headers.cookie} ${data}`));
    });
    const socket = new WebSocket(`${origin}/vesko/v1/ws?a=1`, { headers: { ...own, authorization: 'token' } });
    await once(socket, 'open');
    socket.send('hello');
    expect(String((await once(socket, 'message'))[0])).toBe('/vesko/v1/ws?a=1 token undefined hello');
    // The socket is still open when the stop begins. Both must end, so a stop that waited for the
    // page to hang up would never get through.
    await Promise.all([once(socket, 'close'), stopStaticResourceServer()]);
  });

  test('only the device service may have a certificate of its own making', () => {
    // The local address counts with any port, and port 19998 with any host. A name that only
    // begins like the local address does not count, nor does text that is no address.
    const urls = [
      'https://127.0.0.1:1/',
      'wss://10.0.0.5:19998/',
      'https://10.0.0.5/',
      'https://127.0.0.1.example.com/',
      '',
    ];
    expect(urls.map(isDeviceServiceEndpoint)).toEqual([true, true, false, false, false]);
  });
});
