import { readFileSync } from 'node:fs';
import { digest, inProject } from './project.mjs';

const SOURCES = ['go.mod', 'main.go', 'rule.go', 'told.go'];

/** The file with the digest of the sources from which the committed plug-in was compiled. */
export const PLUGIN_DIGEST_FILE = inProject('simulator/plugin/sources.sha256');

/** The digest of the plug-in's sources. Line ends differ between systems and do not count. */
export const digestPluginSources = () =>
  digest(...SOURCES.map((name) => readFileSync(inProject('simulator/plugin', name), 'utf8').replaceAll('\r\n', '\n')));
