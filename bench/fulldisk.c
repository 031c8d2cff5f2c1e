// Loaded before libc: from a chosen write on, files under $FULLDISK_UNDER behave as if their disk were full.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <errno.h>
#include <stdatomic.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <unistd.h>

#define REAL(name) ({ static __typeof__(&name) f; if (!f) f = dlsym(RTLD_NEXT, #name); f; })

static atomic_int room = -1, refused;

// So many writes and syncs still succeed; all do if it is negative. Answers how many were refused since the last call.
int fulldisk_leave_room(int writes) {
    room = writes;
    return atomic_exchange(&refused, 0);
}

static int is_full(int fd) {
    const char *under = getenv("FULLDISK_UNDER");
    if (room < 0 || !under) return 0;
    char link[32], path[512];
    snprintf(link, sizeof link, "/proc/self/fd/%d", fd);
    ssize_t length = readlink(link, path, sizeof path);
    if (length < (ssize_t)strlen(under) || strncmp(path, under, strlen(under))) return 0;
    for (int left = room; left != 0;)
        if (left < 0 || atomic_compare_exchange_weak(&room, &left, left - 1)) return 0;
    refused++;
    errno = ENOSPC;
    return 1;
}

ssize_t write(int fd, const void *data, size_t size) { return is_full(fd) ? -1 : REAL(write)(fd, data, size); }
ssize_t pwrite(int fd, const void *data, size_t size, off_t at) { return is_full(fd) ? -1 : REAL(pwrite)(fd, data, size, at); }
ssize_t pwrite64(int fd, const void *data, size_t size, off64_t at) { return is_full(fd) ? -1 : REAL(pwrite64)(fd, data, size, at); }
int fsync(int fd) { return is_full(fd) ? -1 : REAL(fsync)(fd); }
int fdatasync(int fd) { return is_full(fd) ? -1 : REAL(fdatasync)(fd); }
