/*
 * Sails each heat it is sent and posts back the report.
 */
import { parentPort } from 'node:worker_threads';
import { type Heat, sailHeat } from './sail';

parentPort!.on('message', (heat: Heat) => parentPort!.postMessage(sailHeat(heat)));
