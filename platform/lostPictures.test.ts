import { takeLostPictures } from './lostPictures';

const mockPhone = { kept: null as object | null, files: [] as object[] };
jest.mock('expo-image-picker', () => ({ getPendingResultAsync: async () => mockPhone.kept }));
jest.mock('expo-file-system', () => {
  class File {
    constructor(file: object) {
      Object.assign(this, file);
    }
  }
  class Directory {
    exists = mockPhone.files.length > 0;
    list = () => [new Directory(), ...mockPhone.files.map((file) => new File(file))];
  }
  return { File, Directory, Paths: {} };
});

const file = (name: string, modificationTime: number, size = 5) => ({
  uri: `file:///${name}`,
  name,
  modificationTime,
  size,
});
const EARLIER = file('earlier.jpeg', 900);
const PHOTO = file('photo.jpeg', 1100);
const COPY = file('half-a-copy.jpeg', 1200, 2);

test.each([
  { what: 'the photo, not what was there before or came after', files: [COPY, EARLIER, PHOTO], found: ['photo.jpeg'] },
  { what: 'nothing of a camera that was cancelled', files: [EARLIER, file('empty.jpeg', 1001, 0)], found: [] },
  { what: 'nothing without the folder', files: [], found: [] },
  { what: 'nothing when no camera was open', files: [PHOTO], since: undefined, found: [] },
  {
    what: 'what the library has kept',
    files: [PHOTO],
    kept: { assets: [{ fileName: 'kept.jpeg' }] },
    found: ['kept.jpeg'],
  },
])('gives $what', async ({ files, kept = null, found, ...rest }) => {
  Object.assign(mockPhone, { files, kept });
  const pictures = await takeLostPictures('since' in rest ? rest.since : 1000);
  expect(pictures.map(({ fileName }) => fileName)).toEqual(found);
});
