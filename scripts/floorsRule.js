const path = require('node:path');

const ROOT = path.join(__dirname, '..');

/** From the top down. A file stands on the floor that names the longest beginning of its path. */
const FLOORS = [
  { name: 'doors', folders: ['routes'] },
  { name: 'roof', folders: ['shell/start', 'analytics/start'] },
  {
    name: 'rooms',
    folders: [
      'attachments',
      'brokers',
      'chat',
      'composer',
      'history',
      'home',
      'hot-trades',
      'legacy-services',
      'notifications',
      'onboarding',
      'quintara-link',
      'settings',
      'signin',
      'waitlist',
    ],
  },
  { name: 'workshop', folders: ['shell', 'chat/engine'] },
  { name: 'ground floor', folders: ['service', 'session', 'i18n', 'analytics'] },
  { name: 'cellar', folders: ['platform'] },
];

const PLACES = FLOORS.flatMap(({ name, folders }, depth) => folders.map((folder) => ({ name, folder, depth }))).sort(
  (a, b) => b.folder.length - a.folder.length,
);

function placeOf(file) {
  const inside = `${path.relative(ROOT, file).replaceAll(path.sep, '/')}/`;
  return PLACES.find(({ folder }) => inside.startsWith(`${folder}/`));
}

function fileOf(name, importer) {
  if (name.startsWith('@/')) return path.join(ROOT, name.slice(2));
  return name.startsWith('.') ? path.resolve(path.dirname(importer), name) : undefined;
}

const isType = (node) => node.importKind === 'type' || node.exportKind === 'type';
const onlyTypes = (node) => isType(node) || (node.specifiers?.length > 0 && node.specifiers.every(isType));

/** A rule for the linter: code calls its own floor and those below. */
module.exports = {
  meta: {
    type: 'problem',
    schema: [],
    messages: { upwards: 'The {{from}} must not import from the {{to}}: move the code, or offer a slot.' },
  },
  create(context) {
    const from = placeOf(context.filename);
    if (!from) return {};

    function check(source) {
      const file = typeof source?.value === 'string' && fileOf(source.value, context.filename);
      const to = file && placeOf(file);
      if (to && to.depth < from.depth) {
        context.report({ node: source, messageId: 'upwards', data: { from: from.name, to: to.name } });
      }
    }

    return {
      'ImportDeclaration, ExportNamedDeclaration, ExportAllDeclaration, ImportExpression'(node) {
        if (!onlyTypes(node)) check(node.source);
      },
      'CallExpression[callee.name="require"]': (node) => check(node.arguments[0]),
    };
  },
};
