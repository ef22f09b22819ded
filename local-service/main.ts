/*
 * Runs the local service from the command line: it reads the options, starts on the first free
 * port from the wanted one upwards and prints the address. SIGINT or SIGTERM closes the service
 * before the process exits with 0; a failed start exits with 1.
 */
import { parseArgs } from 'node:util';

import { type LocalServiceOptions, startLocalService } from './server';

async function startOnFreePort(options: LocalServiceOptions & { port: number }) {
  for (let port = options.port; ; port += 1) {
    try {
      // The `await` matters: without it a rejected start would leave the loop instead of reaching
      // the catch.
      return await startLocalService({ ...options, port });
    } catch (error) {
      // From 8080 it tries up to 8180, then gives up; an error other than a taken port ends the
      // search at once.
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE' || port >= options.port + 100) throw error;
    }
  }
}

async function main() {
  const { values } = parseArgs({
    options: { port: { type: 'string', default: '8080' }, files: { type: 'string' }, upstream: { type: 'string' } },
  });
  const service = await startOnFreePort({
    port: Number(values.port),
    filesDir: values.files,
    upstream: values.upstream,
  });
  console.log(service.url);

  const stop = () => void service.close().then(() => process.exit(0));
  process.once('SIGINT', stop);
  process.once('SIGTERM', stop);
}

main().catch((error: unknown) => {
  console.error(error);
  process.exit(1);
});
