import { randomInt } from 'node:crypto';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, realpathSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, onTestFinished } from 'vitest';
import { LAST_RUN_NUMBER, PORTS_PER_RUN, type RunProfile, readRunProfile } from '../../core/runProfile';
import type { Crowd } from '../../simulator/model/createSeed';
import { type Simulator, type SimulatorOptions, startSimulator } from '../../simulator/startSimulator';

export interface TestRun extends RunProfile {
  folder: string;
  /** The value of VESKO_RUN that gives this run. */
  setting: string;
}

export type SimulateOptions = Pick<SimulatorOptions, 'dataFolder' | 'deskModel' | keyof Crowd>;

/** The temp folder of the system. It is read before any test points the temp variables elsewhere. */
const SYSTEM_TEMP = realpathSync(tmpdir());

/** Makes a folder with these files, which is deleted when the test ends. */
export function makeFolder(files: Record<string, string | Uint8Array> = {}): string {
  const folder = mkdtempSync(join(SYSTEM_TEMP, 'vesko-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));
  writeFiles(folder, files);
  return folder;
}

export function writeFiles(folder: string, files: Record<string, string | Uint8Array>): void {
  for (const [path, content] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    writeFileSync(join(folder, path), content);
  }
}

/** Keeps a port until the test ends. Fails when it is taken. */
export async function holdPort(port: number): Promise<Server> {
  const server = createServer();
  await once(server.listen(port, '127.0.0.1'), 'listening');
  onTestFinished(() => void server.close());
  return server;
}

const isPortFree = (port?: number) =>
  new Promise<boolean>((resolve) => {
    const server = createServer().once('error', () => resolve(false));
    server.listen(port, () => server.close(() => resolve(true)));
  });

/**
 * The runs of earlier tests in this process. A request could still go out on a connection to a simulator that has
 * ended.
 */
const usedNumbers = new Set<number>();

/**
 * Claims folders, ports and device addresses that no other test on this machine has, by holding the last port of a run.
 * A simulator or a browser that a killed test has left behind keeps its own.
 */
export async function claimRun(): Promise<TestRun> {
  const folder = makeFolder();
  for (let attempt = 0; attempt < 1000; attempt++) {
    // The low numbers are left to people.
    const number = randomInt(20, LAST_RUN_NUMBER + 1);
    if (usedNumbers.has(number) && attempt < 500) continue;
    usedNumbers.add(number);
    const setting = `${number}:${folder}`;
    const profile = readRunProfile(setting);
    const claim = await holdPort(profile.ports.page + PORTS_PER_RUN - 1).catch(() => undefined);
    const areFree = await Promise.all([profile.ports.http, profile.ports.debugging].map(isPortFree));
    if (claim && !areFree.includes(false)) return { ...profile, folder, setting };
  }
  throw new Error('No run is free.');
}

/** Starts the simulator in this process until the test ends. A request that it does not know fails the test. */
export async function simulate(run: TestRun, options: SimulateOptions = {}): Promise<Simulator> {
  const simulator = await startSimulator({ ...run, ...options, warn: () => {} });
  onTestFinished(async () => {
    await simulator.stop();
    expect([...simulator.service.complaints], 'complaints of the simulator').toEqual([]);
  });
  return simulator;
}
