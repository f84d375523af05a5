/**
 * Declares `validateBytes` alone, with just the messages of its report.
 */
declare module 'gltf-validator' {
  export function validateBytes(data: Uint8Array): Promise<{
    issues: { messages: { code: string; message: string; severity: number; pointer?: string }[] };
  }>;
}
