// Refuses state of a module that nobody owns. What belongs to a device, the project or the connection is made by
// `ownedBy`, and so ends with that; it would act on the next one otherwise. It checks the folder that it is started in.
import { readdirSync, readFileSync } from 'node:fs';

/**
 * Where state needs no owner: below every project, where a tested device takes its place, and in the stores, which those
 * empty that fill them.
 */
const UNCHECKED = /^(foundation|entry\/production)\/|\/stores\//;

/** What a module can keep, unless `ownedBy` makes it: its name, and how it begins. */
const CELL =
  /^(?:export )?(?:let (\w+)(?=[ :])|const (\w+)(?=(?:: [^=]+)? = (?:new (?:Map|Set)(?:<.*>)?\(\)|create(?:Atom|Store)?[<(])))(.*)/gm;

/**
 * What names nothing of a project, such as a number, a switch or a choice, and what a view or a program has registered.
 */
const HARMLESS = /^ = (createAtom\('[^']+', )?(-?[\d.]+|true|false|[A-Z]\w+\.\w+)\)?;|=> void\)|^: HTML/;

/** The name of a table that nobody changes. */
const CONSTANT = /^[A-Z][A-Z_]*$/;

/**
 * All other state says in a comment what ends it: the `page`, if it is the same for every project, a `view` or gesture,
 * the answer to a `request`, the `stores` of which it is made anew, or an `atEnd` of another module.
 */
const STATED = /@owner (page|view|request|stores|atEnd)\b/;

/** Gives the functions of a module that `atEnd` calls, and what it does itself. */
function readEnds(text) {
  const statements = text.split(/\n(?=\S)(?![})\]])/);
  const ends = statements.flatMap((one) => one.match(/^ *(?:export )?(?:.*\b)?atEnd\([\s\S]*/m) ?? []).join('\n');
  const isCalled = (one) => new RegExp(`\\b${/(?:function|const) (\w+)/.exec(one)?.[1]}\\b`).test(ends);
  return [ends, ...statements.filter(isCalled)].join('\n');
}

function findStrays(file) {
  const text = readFileSync(`web/veskos/${file}`, 'utf8');
  const ends = readEnds(text);
  return Array.from(text.matchAll(CELL)).flatMap(({ 1: variable, 2: constant, 3: start, index }) => {
    const name = variable ?? constant;
    const comment = /(\/\*\*((?!\*\/)[\s\S])*\*\/)\n$/.exec(text.slice(0, index))?.[0] ?? '';
    const isOwned =
      CONSTANT.test(name) ||
      HARMLESS.test(start) ||
      STATED.test(comment + start) ||
      new RegExp(`\\b${name}\\b`).test(ends);
    return isOwned ? [] : `${file} ${name}: whose is it? See api/stores/owners.ts`;
  });
}

const files = readdirSync('web/veskos', { recursive: true })
  .map((file) => file.replaceAll('\\', '/'))
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file) && !UNCHECKED.test(file));
const strays = files.flatMap(findStrays);
for (const stray of strays) console.error(stray);
if (files.length === 0) console.error('No file was read, so nothing was checked.');
else console.log(`${files.length} files read, ${strays.length} refused.`);
process.exitCode = files.length === 0 || strays.length > 0 ? 1 : 0;
