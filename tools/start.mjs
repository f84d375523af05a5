/*
 * Registers tsx before importing TypeScript: first the build, then the service.
 */
import { install } from './site/install.mjs';

install();
const { register } = await import('tsx/esm/api');
register();
await import('./build.ts');
await import('../service/main.ts');
