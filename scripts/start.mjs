import { installPackages } from './install.mjs';
import { freePort, start } from './processes.mjs';

installPackages();

const port = await freePort(Number(process.env.PORT ?? 8080));
const metroPort = await freePort(port + 1);
const address = `http://localhost:${port}`;

// The local service stands in front and passes on whatever is not its own, Metro's sockets included.
const service = start(
  'node_modules/.bin/tsx',
  ['local-service/main.ts', '--port', port, '--upstream', `http://127.0.0.1:${metroPort}`],
  { stdio: ['ignore', 'ignore', 'inherit'] },
);
const environment = { ...process.env, LOCAL_SERVICE: address };
delete environment.CI; // In CI mode Metro does not watch the files.
const metro = start('node_modules/.bin/expo', ['start', '--port', metroPort], { env: environment });

let log = '';
for (const stream of [metro.stdout, metro.stderr]) {
  stream.on('data', (data) => {
    log = (log + data).slice(-20_000);
    if (/error|failed/i.test(data)) process.stderr.write(data);
  });
}
for (const [name, child] of Object.entries({ 'local service': service, 'development server': metro })) {
  child.on('exit', (code) => {
    console.error(`The ${name} has ended (${code}).\n${child === metro ? log : ''}`);
    process.exit(1);
  });
}

async function answers() {
  try {
    return (await fetch(`http://127.0.0.1:${metroPort}/status`)).ok;
  } catch {
    return false;
  }
}
while (!(await answers())) await new Promise((resolve) => setTimeout(resolve, 200));

console.log(`
  Velta runs at ${address}

  Sign in as user@example.com, or with any other address for a new account; any six digits but 000000 are the code.
  The first page takes a moment. Ctrl-C ends everything.
`);
