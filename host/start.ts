/*
 * Starts the server and prints its address; a port in use gives a hint and exit code 1.
 */
import { port } from '../build/settings.ts';
import { startServer } from './server.ts';

try {
  const { url } = await startServer({ port });
  console.log(`\nThe phone is at ${url}\n`);
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
  console.error(`Port ${port} is in use. Choose another one: PORT=8080 npm start`);
  process.exitCode = 1;
}
