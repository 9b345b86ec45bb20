import { FORBIDDEN_KINDS } from './forbidden-kinds';

/** One kind of the table from which the catalogue is built. */
export interface KindRow {
  permissions: string[];
  /** How its skills work; it ends the sentence that describes each of them. */
  manner: string;
  names: string[];
  /** Skills with an id of their own, outside the sections. */
  alone?: Record<string, string>;
}

const SECTION_SIZES = [42, 42, 42, 42, 42, 42, 42, 41, 41, 41, 41, 42];
const GENERATED = '2027-01-01';
const SOURCE = 'kinds.json';
const NOTE =
  'هذه تعريفات لمهارات يستطيع المصنع أن يبنيها، وليست مهارات مثبتة: لا شيء منها يعمل على حسابك قبل أن تطلبه، ثم تبنيه المنصة وتختبره، ثم توافق أنت على تثبيته. المنصة وحدها تعرف ما هو مثبت، ولذلك يظهر كل تعريف على أنه غير مثبت حتى تقول المنصة غير ذلك.';

/** The catalogue of skills as it ships with the app. */
export function catalogFile(table: Record<string, KindRow>, sourceBytes: number) {
  const skills = [...skillsAlone(table), ...skillsInSections(table)].sort((one, other) => (one.id < other.id ? -1 : 1));
  const kinds = Object.keys(table)
    .sort()
    .map((kind) => {
      const ofKind = skills.filter((skill) => skill.kind === kind);
      return [kind, { count: ofKind.length, exampleName: ofKind[0]?.name }] as const;
    });
  const meta = {
    generated: GENERATED,
    generatedBy: 'npm run build',
    sourceZip: SOURCE,
    sourceZipBytes: sourceBytes,
    sourceZipBytesHuman: `${Math.round(sourceBytes / 1024)} KB`,
    uncompressedBytes: sourceBytes,
    entriesInZip: skills.length,
    entriesInCatalog: skills.length,
    droppedForbidden: [],
    distinctKinds: kinds.length,
    installedCount: 0,
    honestNote: NOTE,
    forbiddenForever: Object.values(FORBIDDEN_KINDS).slice(0, 3),
  };
  return { meta, kinds: Object.fromEntries(kinds), skills };
}

function skillsAlone(table: Record<string, KindRow>) {
  return Object.entries(table).flatMap(([kind, row]) =>
    Object.entries(row.alone ?? {}).map(([id, name]) => definition(id, name, kind, row, null)),
  );
}

/** Each section holds something of nearly every kind. */
function skillsInSections(table: Record<string, KindRow>) {
  const rounds = Math.max(...Object.values(table).map(({ names }) => names.length));
  const mixed = Array.from({ length: rounds }, (_, round) =>
    Object.entries(table).flatMap(([kind, row]) => {
      const name = row.names[round];
      return name ? { kind, row, name } : [];
    }),
  ).flat();
  return SECTION_SIZES.flatMap((size, index) =>
    mixed.splice(0, size).map(({ kind, row, name }, place) => {
      const id = ['sec', twoDigits(index + 1), twoDigits(place + 1), kind].join('-');
      return definition(id, name, kind, row, index + 1);
    }),
  );
}

function definition(id: string, name: string, kind: string, { manner, permissions }: KindRow, section: number | null) {
  return {
    id,
    name,
    description: `${kind}: تساعدك في ${name} ${manner}`,
    kind,
    section,
    version: '1.0.0',
    license: 'proprietary',
    permissions,
    installed: false,
    installStatus: 'غير مثبتة بعد',
  };
}

function twoDigits(number: number): string {
  return String(number).padStart(2, '0');
}
