import { SRGBColorSpace, type Texture, TextureLoader } from 'three';

export interface PhotoTexture {
  readonly texture: Texture;
  /** Width by height; a guess until the picture is there. */
  aspect: number;
  /** A photo in the scene shows it. */
  live: boolean;
}

const TEX_KEEP = 16;
const USUAL_ASPECT = 0.75;

/** The pictures of the last photos that were shown. */
export class PhotoTextures {
  /** The least recently used first. */
  private readonly kept = new Map<string, PhotoTexture>();
  private readonly loader = new TextureLoader();

  get(url: string): PhotoTexture {
    const entry = this.kept.get(url) ?? this.load(url);
    this.kept.delete(url);
    this.kept.set(url, entry);
    this.forget(entry);
    return entry;
  }

  private load(url: string): PhotoTexture {
    const texture = this.loader.load(url, ({ image }) => {
      entry.aspect = image.width / image.height;
    });
    texture.colorSpace = SRGBColorSpace;
    const entry: PhotoTexture = { texture, aspect: USUAL_ASPECT, live: false };
    return entry;
  }

  private forget(newest: PhotoTexture): void {
    if (this.kept.size <= TEX_KEEP) return;
    for (const [url, entry] of this.kept) {
      if (entry.live || entry === newest) continue;
      entry.texture.dispose();
      this.kept.delete(url);
      return;
    }
  }
}
