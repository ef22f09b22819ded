// Fails when code that runs on the UI thread calls a function that only the JavaScript thread has.
// The browser has one thread, and the phone's journeys meet only the worklets on their way.
import { readFileSync } from 'node:fs';
import { relative } from 'node:path';

import ts from 'typescript';

/** Babel makes worklets of the functions that these are given. */
const MAKES_WORKLETS =
  /^(use(Animated(Style|Props|Reaction|ScrollHandler)|DerivedValue|FrameCallback)|with(Timing|Spring|Decay|Repeat)|runOnUI\w*|scheduleOnUI)$/;
const GESTURE_CALLBACK = /^on(Begin|Start|Update|Change|End|Finalize|Touches\w+)$/;
/** These call their handlers on the UI thread, but leave the marking to us. */
const NEEDS_WORKLETS = /^use(Generic)?KeyboardHandler$/;
const ON_BOTH_THREADS = /node_modules\/(typescript\/lib\/lib\.es|react-native-(reanimated|worklets)\/)/;
const HAS_WORKLETS = /'worklet'|react-native-(reanimated|worklets|gesture-handler|keyboard-controller)/;

const { options, fileNames } = ts.getParsedCommandLineOfConfigFile('tsconfig.json', {}, ts.sys);
const files = fileNames.filter(
  (file) => !/\.(test|web)\.|(^|\/)e2e\//.test(file) && HAS_WORKLETS.test(readFileSync(file, 'utf8')),
);
const program = ts.createProgram(files, options);
const checker = program.getTypeChecker();

const isMarked = (node) => node.body?.statements?.[0]?.expression?.text === 'worklet';
const declarationOf = (call) => checker.getResolvedSignature(call)?.declaration;
const isInside = (node, outer) => ts.findAncestor(node, (each) => each === outer) !== undefined;

/** The functions that an argument stands for: itself, the one it names, or those of a record of handlers. */
function functionsOf(node) {
  if (!node) return [];
  if (ts.isFunctionLike(node)) return node.body ? [node] : [];
  if (ts.isObjectLiteralExpression(node)) return node.properties.flatMap(functionsOf);
  if (ts.isPropertyAssignment(node) || ts.isVariableDeclaration(node)) return functionsOf(node.initializer);
  if (ts.isShorthandPropertyAssignment(node)) {
    return functionsOf(checker.getShorthandAssignmentValueSymbol(node)?.valueDeclaration);
  }
  return ts.isIdentifier(node) ? functionsOf(checker.getSymbolAtLocation(node)?.valueDeclaration) : [];
}

function isGestureOnUiThread(call) {
  if (!ts.isPropertyAccessExpression(call.expression) || !GESTURE_CALLBACK.test(call.expression.name.text))
    return false;
  if (!declarationOf(call)?.getSourceFile().fileName.includes('react-native-gesture-handler')) return false;
  let chain = call;
  while (ts.isPropertyAccessExpression(chain.parent)) chain = chain.parent.parent;
  return !chain.getText().includes('.runOnJS(true)');
}

const faults = new Set();
function report(node, fault) {
  const file = node.getSourceFile();
  faults.add(
    `${relative('.', file.fileName)}:${file.getLineAndCharacterOfPosition(node.getStart()).line + 1}: ${fault}`,
  );
}

function walk(node, visit) {
  visit(node);
  ts.forEachChild(node, (child) => walk(child, visit));
}

const worklets = new Set();
function collectWorklets(node) {
  if (isMarked(node)) worklets.add(node);
  if (!ts.isCallExpression(node)) return;
  const name = node.expression.getText();
  if (MAKES_WORKLETS.test(name) || isGestureOnUiThread(node)) {
    for (const worklet of node.arguments.flatMap(functionsOf)) worklets.add(worklet);
  } else if (NEEDS_WORKLETS.test(name)) {
    for (const handler of functionsOf(node.arguments[0])) {
      if (!isMarked(handler)) report(handler, `a handler of ${name} is not marked as a worklet`);
    }
  }
}

/** A function that is handed in is known only by its type, which says so with the tag `@worklet`. */
const isPromisedWorklet = (declaration) =>
  ts.isFunctionTypeNode(declaration) &&
  ts.getJSDocTags(declaration.parent).some(({ tagName }) => tagName.text === 'worklet');

function mayCall(call, worklet) {
  const declaration = declarationOf(call);
  if (!declaration) return false;
  return (
    worklets.has(declaration) ||
    isPromisedWorklet(declaration) ||
    isInside(declaration, worklet) ||
    ON_BOTH_THREADS.test(declaration.getSourceFile().fileName)
  );
}

for (const file of files) walk(program.getSourceFile(file), collectWorklets);
for (const worklet of worklets) {
  if (ts.findAncestor(worklet.parent, (outer) => worklets.has(outer))) continue;
  walk(worklet, (node) => {
    if (ts.isCallExpression(node) && !mayCall(node, worklet)) {
      report(node, `a worklet calls ${node.expression.getText()}, which is none`);
    }
  });
}

for (const fault of faults) console.error(fault);
console.log(`${worklets.size} worklets in ${files.length} files`);
process.exitCode = faults.size > 0 ? 1 : 0;
