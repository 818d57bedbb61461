import { ensureDependencies } from './setup/dependencies.mjs';
import { giveUp, inProject } from './setup/project.mjs';

// The page with all controls is served from its sources, so it needs no build of the product.
await ensureDependencies();
try {
  const { createServer } = await import('vite');
  const server = await createServer({ configFile: inProject('web/kit/showcase/vite.config.ts') });
  await server.listen();
  console.log(`The kit page is at ${server.resolvedUrls.local[0]} until Ctrl+C.`);
} catch (error) {
  giveUp(`The kit page could not start: ${error.message}`);
}
