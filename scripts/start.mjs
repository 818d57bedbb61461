import { requireFittingNode } from './setup/nodeVersion.mjs';

requireFittingNode();
// An old Node.js could not even read the rest, so that is loaded only now.
import('./startConsole.mjs');
