/*
 * Runs one HTTP server on the loopback address for development. A request goes to
 * `answerElsewhere`, then to the local service, then to the plain scripts, and what nobody has
 * taken goes to Vite. The sample data, the hold on the store and the service have to be ready in
 * that order before the port opens.
 */
import { createServer } from 'node:http';
import { createServer as createVite } from 'vite';
import { answerElsewhere } from '../service/elsewhere';
import { holdStore } from '../service/hold';
import { createService, madeData } from '../service/server';
import { makeData } from './site/data';
import { plainScript, plainScripts } from './site/pages';

/** The pages straight from their sources, `pages/dev/` included, with the local service beside them. */
const port = Number(process.env.PORT || 5173);

await Promise.all(makeData());
// Not the one of `npm start`, so that both can be open.
const storeDir = '.cache/devstore';
const hold = await holdStore(storeDir).catch(giveUp);
const service = await createService({ ...madeData, storeDir, faults: true }).catch(giveUp);
const server = createServer(async (req, res) => {
  try {
    if (answerElsewhere(req, res) || (await service(req, res))) return;
    const name = req.url?.split('?')[0]?.slice(1) ?? '';
    // Own names only, so that a path such as `/constructor` is not taken for a script.
    if (Object.hasOwn(plainScripts, name)) {
      res.setHeader('Content-Type', 'text/javascript; charset=utf-8');
      res.end(await plainScript(name));
      return;
    }
    // The bare address shows the `3dnew` page and keeps its query: `/?session=a` becomes
    // `/3dnew/?session=a`.
    if (name === '') req.url = `/3dnew/${req.url!.slice(1)}`;
    vite.middlewares(req, res);
  } catch (error) {
    console.error(error);
    res.writeHead(500).end();
  }
});
/**
 * The request handler above already names `vite`. That works because no request can come before
 * `listen`, further down. Vite's reload socket shares this server, so no second port is needed.
 */
const vite = await createVite({ appType: 'mpa', server: { middlewareMode: true, ws: { server } } });

// Other sockets are for reloading pages.
server.on('upgrade', service.upgrade);

server.on('error', (error) => {
  console.error(
    `Port ${port} cannot be used (${error.message}). Set another one: PORT=${port + 1} npm run dev`,
  );
  process.exit(1);
});
server.listen(port, '127.0.0.1', async () => {
  const url = `http://127.0.0.1:${port}/`;
  // The hold learns the address only once the port is really listening.
  await hold.openAt(url).catch(giveUp);
  console.log(`The pages are open at ${url}`);
});

function giveUp(error: Error): never {
  console.error(error.message);
  process.exit(1);
}
