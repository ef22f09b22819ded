const LONGEST_LOGGED_BODY = 5000;
const SECRET_MEMBER = /(token|secret|ticket)$/i;

const quoted = (text: string) => `'${text.replace(/'/g, "'\\''")}'`;

/** A call as a command line, for debugging. */
export function toCurl(
  url: string,
  method: string,
  headers: Record<string, string | null | undefined> = {},
  data?: unknown,
): string {
  return [
    `curl -i -X ${method.toUpperCase()} ${quoted(url)}`,
    ...Object.entries(headers)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => `  -H ${quoted(`${name}: ${value}`)}`),
    ...(data ? [`  -d ${quoted(JSON.stringify(data))}`] : []),
  ].join(' \\\n');
}

const blankSecret = (name: string, value: unknown) => (SECRET_MEMBER.test(name) ? '' : value);

/** A copy of the data in which tokens, secrets and tickets are empty. */
export const withoutSecrets = (data: unknown): unknown => (data ? JSON.parse(JSON.stringify(data, blankSecret)) : data);

/** The body of a reply as it may stand in a log. */
export function loggableBody(text: string): string {
  let shown = text;
  try {
    shown = JSON.stringify(JSON.parse(text), blankSecret);
  } catch {
    // No JSON: the text has no members.
  }
  return shown.length > LONGEST_LOGGED_BODY
    ? `${shown.slice(0, LONGEST_LOGGED_BODY)}… (${shown.length} characters)`
    : shown;
}
