/*
 * Checks the port, takes the store, builds the service and opens one HTTP server over it and the
 * files of `dist`. A bad or taken port or a store already held ends the process with a sentence
 * and exit code 1; an error caught in a request is logged and ends just that answer.
 */
import { createServer } from 'node:http';
import { resolve } from 'node:path';
import { answerElsewhere } from './elsewhere';
import { holdStore } from './hold';
import { createService, madeData } from './server';
import { createStatic } from './static';

/** The site and its local service on one port. Settings: PORT, HOST, STORE_DIR; FAULTS=1 lets tests order trouble. */
const port = Number(process.env.PORT || 8080);
const host = process.env.HOST || '127.0.0.1';

if (!Number.isInteger(port) || port < 0 || port > 65535) {
  stop(`PORT must be a whole number up to 65535, not "${process.env.PORT}".`);
}

const storeDir = resolve(process.env.STORE_DIR || '.cache/store');
const faults = process.env.FAULTS === '1';
/**
 * Taken before a service is made over the folder, so a second start ends here.
 */
const hold = await holdStore(storeDir).catch(giveUp);
const service = await createService({ ...madeData, storeDir, faults }).catch(giveUp);
const site = createStatic(resolve('dist'));

const server = createServer(async (req, res) => {
  try {
    // The order decides: a request that one handler answers does not reach the next, and the
    // static site gets what is left.
    if (answerElsewhere(req, res) || (await service(req, res))) return;
    site(req, res);
  } catch (error) {
    console.error(error);
    // Once the headers are out the status cannot change, so the answer is just ended.
    if (!res.headersSent) res.writeHead(500, { 'Content-Type': 'text/plain' });
    res.end();
  }
});

server.on('upgrade', (req, socket, head) => {
  if (!service.upgrade(req, socket, head)) socket.destroy();
});

server.on('error', (error: NodeJS.ErrnoException) => {
  if (error.code === 'EADDRINUSE') {
    stop(`Port ${port} is taken. Start on another one: PORT=${port + 1} npm start`);
  }
  stop(`The site could not be opened at ${host}, port ${port}: ${error.message}`);
});

server.listen(port, host, async () => {
  const address = server.address();
  // PORT=0 lets the system choose, so the port is read back from the server.
  const opened = typeof address === 'object' && address ? address.port : port;
  const name = host === '0.0.0.0' || host === '::' ? 'localhost' : host;
  const url = `http://${name}:${opened}/`;
  await hold.openAt(url).catch(giveUp);
  console.log(`Ventrello is open at ${url}`);
});

function giveUp(error: Error): never {
  stop(error.message);
}

function stop(sentence: string): never {
  console.error(sentence);
  process.exit(1);
}
