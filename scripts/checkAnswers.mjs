// Refuses a change whose answer nobody looks at: without one the change may have been made, or not, and the page would go
// on as if it knew. It checks the folder that it is started in.
import { relative } from 'node:path';
import { SyntaxKind } from 'typescript-7/ast';
import { API, TypeFlags } from 'typescript-7/sync';

/** The types of such answers in `api/client/serviceReply.ts`, which only `api/changes/` opens. */
const ANSWER = /\b(Change|Layer|Any)Reply</;

/** What the page never runs, and the tests of the factory. One of these that got no answer has failed, and is run again. */
const UNCHECKED = /\.test\.tsx?$|\/web\/(common|kit)\/|\/entry\/production\//;

const api = new API({ cwd: process.cwd() });
const { fileNames, options } = api.parseConfigFile('tsconfig.json');
const names = fileNames.filter((name) => name.includes('/web/') && !UNCHECKED.test(name));
const program = api.createProgram(names, options);
const { checker } = program.getProject();

/** Gives what a statement leaves lying, and what a function gives that has no other statement. */
function listResults(file) {
  const results = [];
  (function look(node) {
    const { kind, expression, body } = node;
    const isLeft = kind === SyntaxKind.VoidExpression || kind === SyntaxKind.ExpressionStatement;
    const result = isLeft ? expression : kind === SyntaxKind.ArrowFunction ? body : undefined;
    if (result?.kind === SyntaxKind.CallExpression || result?.kind === SyntaxKind.AwaitExpression) {
      results.push({ file, result, taker: isLeft ? undefined : node });
    }
    node.forEachChild(look);
  })(file);
  return results;
}

/** Whether a function is given to somebody who does not look at its result. */
function isIgnored(taker) {
  const wanted = checker.getContextualType(taker)?.getCallSignatures()[0]?.getReturnType();
  return Boolean(wanted && (checker.getAwaitedType(wanted) ?? wanted).flags & (TypeFlags.Void | TypeFlags.Unknown));
}

const results = names.map((name) => program.getSourceFile(name)).flatMap(listResults);
const types = checker.getTypeAtLocation(results.map(({ result }) => result));
const texts = new Map(types.map((type) => [type.id, type]));
for (const [id, type] of texts) texts.set(id, checker.typeToString(type));
const dropped = results.filter(
  ({ taker }, index) => ANSWER.test(texts.get(types[index].id)) && (!taker || isIgnored(taker)),
);
for (const { file, result } of dropped) {
  const { line } = file.getLineAndCharacterOfPosition(result.getStart(file));
  console.error(`${relative('', file.fileName)}:${line + 1}: who looks at this answer? See api/changes/`);
}
api.close();
if (names.length === 0) console.error('No file was read, so nothing was checked.');
else console.log(`${names.length} files read, ${dropped.length} answers dropped.`);
process.exitCode = names.length === 0 || dropped.length > 0 ? 1 : 0;
